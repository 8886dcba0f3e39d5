import * as v from 'valibot'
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
