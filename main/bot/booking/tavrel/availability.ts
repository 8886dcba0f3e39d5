import type { Visit } from '../calendar.ts'
import { chosenIn } from '../road/hours.ts'
import { dayOf, hourOf } from '../rules/clock.ts'
import type { Slot } from '../types.ts'
import { askService } from './client.ts'
import { type Decision, decision, type TavrelAppointment } from './records.ts'

/** What is booked, and with whom: as it stands in the appointment that moves, or as the customer has chosen. */
export function choiceOf({ booking }: Visit): Pick<TavrelAppointment, 'service_id' | 'staff_id'> {
  const moved = chosenIn(booking)
  if (moved) return moved.source as TavrelAppointment
  const { service, staff_id } = booking.dadosClienteTavrel!
  return { service_id: service!.id, staff_id: staff_id! }
}

/** Asks whether an hour can be booked. A test that fails refuses nothing: Tavrel decides in the end. */
async function availability(visit: Visit, date: string, time: string): Promise<Decision> {
  const { uid } = visit.booking.negocio!.dadosMasterTavrel
  const { service_id, staff_id } = choiceOf(visit)
  try {
    return await askService('GET /api/availability', { date, time, uid, service_id, staff_id }, decision)
  } catch (error) {
    console.error('❌ Não foi possível saber se o horário está livre:', error)
    return { success: true }
  }
}

export async function checkEventAvailability2(visit: Visit, { dataInicio }: Slot): Promise<boolean> {
  const { success, error } = await availability(visit, dayOf(dataInicio), hourOf(dataInicio))
  return (success && !error) || isInItsOwnWay(visit, dataInicio)
}

/** An appointment takes up its time until it has moved. */
function isInItsOwnWay({ booking }: Visit, start: string): boolean {
  const { date, time } = (chosenIn(booking)?.source ?? {}) as Partial<TavrelAppointment>
  const [from = NaN, to = NaN] = (time ?? '').split('-').map(hour => Date.parse(`${date}T${hour}:00-03:00`))
  return Math.abs(Date.parse(start) - from) < to - from
}

/** Where Tavrel refuses an hour, it names the free ones; nobody can come a minute before midnight. */
export async function hoursLeft(visit: Visit): Promise<string[] | undefined> {
  const { horarios_disponiveis } = await availability(visit, visit.booking.data, '23:59')
  return horarios_disponiveis ?? undefined
}
