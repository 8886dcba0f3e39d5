import { DAY_MS } from '../../../shared/units.ts'
import type { MessageRefused } from '../../../shared/whatsapp.ts'
import { reportRefusal } from '../../whatsapp/notices.ts'
import { ChatMap, lastQuestion } from '../chat/index.ts'
import type { Recipient } from './post.ts'

type Address = Pick<Recipient, 'instanceId' | 'chatId'>

/** What WhatsApp refused last in each chat, until it takes a message there again; the times are since 1970. */
const refusals = new ChatMap<{ error: MessageRefused; milliseconds: number }>()

/**
 * The refusal that still holds in a chat: whatever else is said there would be refused as well, and every attempt counts
 * against the account. It ends when the customer writes again.
 */
export function refusalIn({ instanceId, chatId }: Address): MessageRefused | undefined {
  const latest = refusals.get(instanceId, chatId)
  if (!latest || latest.milliseconds < lastQuestion(instanceId, chatId)) return undefined
  const until = latest.error.limit?.until ?? latest.milliseconds + DAY_MS
  return Date.now() < until ? latest.error : undefined
}

/** The owner is told where a customer has no answer now. */
export function refused({ instanceId, chatId }: Address, error: MessageRefused, isAnswer: boolean): void {
  refusals.set(instanceId, chatId, { error, milliseconds: Date.now() })
  if (isAnswer) reportRefusal(instanceId, chatId, true)
}

export function taken({ instanceId, chatId }: Address): void {
  refusals.delete(instanceId, chatId)
  reportRefusal(instanceId, chatId, false)
}
