import { ChatMap } from '../chat/index.ts'
import type { Arrival } from './arrival.ts'
import { endsHere } from './turns.ts'

/** What customers have written to a person of the shop, who has yet to answer it. */
const waiting = new ChatMap<Arrival[]>(undefined, (hidden, numbered) => [...hidden, ...numbered])

export const waitsForPerson = (arrival: Arrival): void =>
  waiting.set(arrival, [...(waiting.get(arrival) ?? []), arrival])

/** What a person has answered waits for nobody any more, nor in the next process. */
export function personAnswers({ since, ...chat }: Arrival): void {
  for (const message of waiting.take(chat) ?? []) {
    if (message.since <= since) endsHere(message)
    else waitsForPerson(message)
  }
}
