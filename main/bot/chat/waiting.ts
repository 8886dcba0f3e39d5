import { DAY_MS, MINUTE_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import type { ChatAddress } from './chat-map.ts'
import { endsWait, PATIENCE_MS, waitingSince } from './conversation.ts'
import { keep, keptOf } from './kept.ts'
import { askedAt } from './questions.ts'
import { endOfPersonsTime } from './takeover.ts'

// Who waits for whom: the customer for an answer or a person of the shop, or the shop for him.

/** Whether nobody has answered what the customer wrote last. */
export const waitsForAnswer = (chat: ChatAddress): boolean => waitingSince(chat) > 0

/** Whether the customer waits for the shop, and not the shop for him. */
export const isOurTurn = (chat: ChatAddress): boolean => now() < waitsUntil(chat)

/**
 * How long the customer waits for the shop, or has waited in vain: who was promised that somebody gets back to him may
 * have been phoned after some hours. What he was to hear in that time of the shop's own accord is false later.
 */
export function waitsUntil(chat: ChatAddress): number {
  const { owesSince } = keptOf(chat)
  const since = waitingSince(chat)
  return Math.max(since && since + DAY_MS, owesSince ? endOfPersonsTime(chat.instanceId, owesSince) : 0)
}

/** Whether the customer has just read that somebody gets back to him, and nobody has done so yet. */
export const isPromised = (chat: ChatAddress): boolean => now() - (keptOf(chat).owesSince ?? 0) < PATIENCE_MS

/** The customer waits for a person of the shop, who has heard of him once more, from now on. */
export const waitsAnew = (chat: ChatAddress): void => keep(chat, { owesSince: now() })

/** The customer has what he was promised, or has asked for: "cadê?", "chegou, obrigada". */
export function settle(chat: ChatAddress): void {
  endsWait(chat)
  keep(chat, { owesSince: undefined })
}

/** Whether the customer is in the middle of something, so that the shop had better not begin to speak of anything else. */
export function isInTheMiddle(chat: ChatAddress): boolean {
  // What comes of a question without an answer, such as an appointment, is done and told in the minute after that.
  return now() < Math.max(waitingSince(chat), askedAt(chat) + MINUTE_MS) + PATIENCE_MS
}
