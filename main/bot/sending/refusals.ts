import type { MessageRefused } from '../../../shared/whatsapp.ts'
import { reportRefusal } from '../../whatsapp/notices.ts'
import { ChatMap } from '../chat/index.ts'
import type { Recipient } from './post.ts'

type Address = Pick<Recipient, 'instanceId' | 'chatId'>

/** What WhatsApp refused last in each chat, until it takes a message there again; the times are since 1970. */
const refusals = new ChatMap<{ error: MessageRefused; milliseconds: number }>()

/** The rest of an answer that was refused, or an excuse for it, would be refused as well. */
export function refusalSince({ instanceId, chatId, since }: Recipient): MessageRefused | undefined {
  const latest = refusals.get(instanceId, chatId)
  return latest && latest.milliseconds >= since ? latest.error : undefined
}

/** The owner is told where a customer has no answer now. */
export function refused({ instanceId, chatId }: Address, error: MessageRefused, isAnswer: boolean): void {
  refusals.set(instanceId, chatId, { error, milliseconds: Date.now() })
  if (isAnswer) reportRefusal(instanceId, chatId, true)
}

export function taken({ instanceId, chatId }: Address): void {
  if (!refusals.has(instanceId, chatId)) return
  refusals.delete(instanceId, chatId)
  reportRefusal(instanceId, chatId, false)
}
