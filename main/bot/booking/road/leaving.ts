import type { Outcome } from '../../dialogue/index.ts'
import { callStaff } from '../../notices/index.ts'
import type { BookingStep, Visit } from '../calendar.ts'
import { staffTextsOf } from '../texts/index.ts'
import type { Booking } from '../types.ts'
import { worded } from '../wording.ts'

/** What who gives up hears: above all what has become of his appointment. */
export function farewell(visit: Visit): Promise<string> {
  const { etapa } = visit.booking
  if (etapa.startsWith('cancelar')) return worded(visit, 'cancellingDropped')
  return worded(visit, etapa.startsWith('remarcar') ? 'moveDropped' : 'left')
}

export const leaves: BookingStep = async visit => ({ next: 'end', says: await farewell(visit) })

/** Many think that "quero marcar quinta às 10h" was enough, and leave the menu unread: the staff hears of it once. */
export async function stopsHalfway({ booking, turn }: Visit): Promise<Outcome<Booking> | undefined> {
  if (!/^(inicio|cancelar|remarcar)/.test(booking.etapa)) return undefined
  await callStaff(turn, staffTextsOf(turn.instanceId).stopsHalfway)
  return { next: { ...booking, seemsEnough: false } }
}
