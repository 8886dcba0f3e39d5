import * as v from 'valibot'
import { HOUR_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import { settings } from '../../state.ts'
import { ChatJournal } from './chat-journal.ts'
import type { ChatAddress } from './chat-map.ts'

const time = v.optional(v.number())

const askedForm = v.object({
  by: v.string(),
  at: v.number(),
  messageId: v.optional(v.string()),
})

/** What the next process has to know of a chat. All times are in milliseconds since 1970. */
const keptForm = v.object({
  /** When it wrote to the assistant for the first time in its latest hour. */
  activeAt: time,
  /** Since when the shop owes it an answer. */
  owesSince: time,
  /** Until when the customer's appointment lies before him. */
  expectedUntil: time,
  /** Who asked the customer something last, and when; and what was open until then. */
  asked: v.optional(
    v.object({
      ...askedForm.entries,
      before: v.optional(askedForm),
      /** He has read something else since, such as an offer. */
      isOvertaken: v.optional(v.boolean()),
    }),
  ),
})
type Kept = v.InferOutput<typeof keptForm>

const chats = new ChatJournal<Kept>('conversations', stored => (v.is(keptForm, stored) ? stored : undefined), {
  merge: (hidden, numbered) => ({ ...numbered, ...hidden }),
})

export const keptOf = (chat: ChatAddress): Kept => chats.get(chat) ?? {}

export const keep = (chat: ChatAddress, changes: Kept): void => chats.set(chat, { ...keptOf(chat), ...changes })

/** The customer has an appointment, which is over at this time; 0 when he has given it up. */
export const expectCustomer = (chat: ChatAddress, expectedUntil: number): void => keep(chat, { expectedUntil })

/** How long the customer's appointment still lies before him, whichever account knows of it; less than 0 for none. */
const expectedFor = (chatId: string): number =>
  Math.max(0, ...[...settings.keys()].map(instanceId => keptOf({ instanceId, chatId }).expectedUntil ?? 0)) - now()

/** Whether the customer has an appointment before him: he has what he wanted. */
export const isExpected = (chatId: string): boolean => expectedFor(chatId) > 0

const SOON_MS = 3 * HOUR_MS

/** Whether he is on his way to it, or still there. */
export function isComing(chatId: string): boolean {
  const left = expectedFor(chatId)
  return left > -HOUR_MS && left < SOON_MS
}
