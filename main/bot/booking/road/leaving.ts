import type { BookingStep, Visit } from '../calendar.ts'
import { worded } from '../wording.ts'

/** What who gives up hears: above all what has become of his appointment. */
export function farewell(visit: Visit): Promise<string> {
  const { etapa } = visit.booking
  if (etapa.startsWith('cancelar')) return worded(visit, 'cancellingDropped')
  return worded(visit, etapa.startsWith('remarcar') ? 'moveDropped' : 'left')
}

export const leaves: BookingStep = async visit => ({ next: 'end', says: await farewell(visit) })
