import { dayOf, hourOf } from '../rules/clock.ts'
import type { Slot } from '../types.ts'
import { chosenIn, type Visit } from '../visit.ts'
import { askService } from './client.ts'
import { decision, type TavrelAppointment } from './records.ts'
import { minutesOf } from './times.ts'

/** The service and the member of staff: those of the appointment that moves, or those that the customer has chosen. */
export function choiceOf({ booking }: Visit): Pick<TavrelAppointment, 'service_id' | 'staff_id'> {
  const moved = chosenIn(booking)
  if (moved) return moved.source as TavrelAppointment
  const { service, staff_id } = booking.dadosClienteTavrel!
  return { service_id: service!.id, staff_id: staff_id! }
}

/** A test that fails refuses nothing: Tavrel decides in the end. */
export async function checkEventAvailability2(visit: Visit, { dataInicio }: Slot): Promise<true | string[]> {
  const [date, time] = [dayOf(dataInicio), hourOf(dataInicio)]
  if (isInItsOwnWay(visit, date, time)) return true
  const { uid } = visit.booking.negocio!.dadosMasterTavrel
  const { service_id, staff_id } = choiceOf(visit)
  try {
    const values = { date, time, uid, service_id, staff_id }
    const { success, error, horarios_disponiveis } = await askService('GET /api/availability', values, decision)
    // Some hours come with their seconds.
    return (success && !error) || (horarios_disponiveis ?? []).flatMap(hour => /\d\d:\d\d/.exec(hour) ?? [])
  } catch (failure) {
    console.error('❌ Não foi possível saber se o horário está livre:', failure)
    return true
  }
}

/** An appointment that moves by less than its own length finds the new time taken by itself. */
function isInItsOwnWay({ booking }: Visit, date: string, time: string): boolean {
  const moved = chosenIn(booking)?.source as TavrelAppointment | undefined
  if (moved?.date !== date) return false
  const { start, length } = minutesOf(moved.time)
  return Math.abs(minutesOf(time).start - start) < length
}
