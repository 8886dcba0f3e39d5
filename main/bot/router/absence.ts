import { DAY_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import { type ChatAddress, ChatMap, isWithPerson, stayActive } from '../chat/index.ts'
import { typedIn } from '../media/index.ts'
import { hearLate } from '../pipeline.ts'
import { chat } from '../sending/index.ts'
import type { Arrival } from './arrival.ts'
import { isThanks } from './learning.ts'
import { endsHere } from './turns.ts'

// What customers write while the application is closed is the owner's to answer, whose phone shows it as unread. What he has
// not answered either belongs to what they write next.

const askedInAbsence = new ChatMap<Arrival[]>(undefined, (hidden, numbered) => [...hidden, ...numbered])
const MOST_MESSAGES = 50

/** Hears what counts also where nobody answers; true when nothing in the message wants an answer any more. */
export async function overhear(arrival: Arrival): Promise<boolean> {
  const { instanceId, chatId, msg } = arrival
  const words = typedIn(msg)
  if (msg.key.fromMe || arrival.isPassword) return true
  const isSeenTo = words !== '' && (await hearLate({ instanceId, chatId, heard: [{ msg, words }] }))
  const isOpen = !isSeenTo && !isThanks(arrival) && !isWithPerson(arrival, arrival.since) && isRecent(arrival)
  if (isOpen) keepForNext(arrival)
  return !isOpen
}

/** Who was not answered on Friday evening may ask again on Monday. */
const isRecent = ({ since }: Arrival): boolean => now() - since < 3 * DAY_MS

function keepForNext(arrival: Arrival): void {
  const { instanceId, chatId, since } = arrival
  stayActive(arrival)
  const messages = [...(askedInAbsence.get(arrival) ?? []), { ...arrival, ...chat(instanceId, chatId, since) }]
  if (messages.length > MOST_MESSAGES) endsHere(messages.shift()!)
  askedInAbsence.set(arrival, messages)
}

export const takeAskedInAbsence = (chat: ChatAddress): Arrival[] => askedInAbsence.take(chat) ?? []
