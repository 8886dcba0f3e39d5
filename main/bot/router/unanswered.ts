import * as v from 'valibot'
import type { WaMessage } from '../../../shared/whatsapp.ts'
import { accountMaps } from '../../storage/index.ts'

const form = v.object({
  msg: v.custom<WaMessage>(msg => typeof (msg as WaMessage | null)?.key?.id === 'string'),
  /** The number of processes that have had it. */
  times: v.number(),
})

const PAUSE_MS = 50

/**
 * The messages that nobody has seen to yet. WhatsApp counts them as delivered, so the next process goes on with them,
 * however this one ends.
 */
const unanswered = accountMaps('unanswered.json', form, { pauseMs: PAUSE_MS })

/** Keeps a message until somebody has seen to it. */
export function takeIn(instanceId: string, msg: WaMessage): void {
  const messages = unanswered(instanceId)
  messages.set(msg.key.id!, { msg, times: (messages.get(msg.key.id!)?.times ?? 0) + 1 })
}

/** Lets go of messages with which nobody has to do anything any more. */
export function seenTo(instanceId: string, messages: { msg: WaMessage }[]): void {
  for (const { msg } of messages) unanswered(instanceId).delete(msg.key.id!)
}

/** A message that so many processes have left may be what ended them. */
const MOST_TIMES = 3

/** Gives the messages that the last process has left, and gives up those that too many have. */
export function leftBehind(instanceId: string): WaMessage[] {
  const messages = unanswered(instanceId)
  for (const [id, { times }] of messages) if (times >= MOST_TIMES) messages.delete(id)
  return [...messages.values()].map(({ msg }) => msg)
}
