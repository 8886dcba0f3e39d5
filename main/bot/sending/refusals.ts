import { DAY_MS } from '../../../shared/units.ts'
import type { MessageRefused } from '../../../shared/whatsapp.ts'
import { now } from '../../clock.ts'
import { reportRefusal } from '../../whatsapp/status.ts'
import { type ChatAddress, ChatMap, heardAt } from '../chat/index.ts'

/** What WhatsApp refused last in each chat, until it takes a message there again; the times are since 1970. */
const refusals = new ChatMap<{ error: MessageRefused; milliseconds: number }>()

/**
 * The refusal that still holds in a chat: whatever else is said there would be refused as well, and every attempt counts
 * against the account. It ends when the customer writes again.
 */
export function refusalIn(chat: ChatAddress): MessageRefused | undefined {
  const latest = refusals.get(chat)
  if (!latest || latest.milliseconds < heardAt(chat)) return undefined
  const until = latest.error.limit?.until ?? latest.milliseconds + DAY_MS
  return now() < until ? latest.error : undefined
}

/** The owner is told where a customer has no answer now. */
export function refused(chat: ChatAddress, error: MessageRefused, isAnswer: boolean): void {
  refusals.set(chat, { error, milliseconds: now() })
  if (isAnswer) reportRefusal(chat.instanceId, chat.chatId, true)
}

export function taken(chat: ChatAddress): void {
  refusals.delete(chat)
  reportRefusal(chat.instanceId, chat.chatId, false)
}

/** The owner wants everybody to be tried again. */
export const forgetRefusals = (instanceId: string): void => refusals.deleteInstance(instanceId)
