import { ChatMap } from '../chat/index.ts'
import type { Arrival } from './arrival.ts'
import { endsHere } from './turns.ts'

/** What customers have written to a person of the shop, who has yet to answer it. */
const waiting = new ChatMap<Arrival[]>(undefined, (hidden, numbered) => [...hidden, ...numbered])

export const waitsForPerson = (arrival: Arrival): void =>
  waiting.set(arrival, [...(waiting.get(arrival) ?? []), arrival])

/** What a person has answered waits for nobody any more, nor in the next process. */
export function personAnswers({ since, ...chat }: Arrival): void {
  const messages = waiting.get(chat)
  if (!messages) return
  for (const message of messages.filter(message => message.since <= since)) endsHere(message)
  const open = messages.filter(message => message.since > since)
  if (open.length > 0) waiting.set(chat, open)
  else waiting.delete(chat)
}
