import type { BookingStep, Sentence, Visit } from '../calendar.ts'
import { texts } from '../texts.ts'
import { worded } from '../wording.ts'

/** What who gives up hears: above all what has become of his appointment. */
export const farewell = (visit: Visit): Promise<string> => worded(visit, farewellIn(visit))

function farewellIn({ booking: { etapa }, calendar: { sentences } }: Visit): Sentence {
  if (etapa.startsWith('cancelar')) return sentences.cancellingDropped()
  return etapa.startsWith('remarcar') ? sentences.moveDropped() : texts.left
}

export const leaves: BookingStep = async visit => ({ next: 'end', says: await farewell(visit) })
