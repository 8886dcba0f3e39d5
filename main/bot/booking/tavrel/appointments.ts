import { isRefusal } from '../../util/index.ts'
import { momentOf } from '../rules/clock.ts'
import type { Appointment, Slot } from '../types.ts'
import type { Visit } from '../visit.ts'
import { choiceOf } from './availability.ts'
import { findCustomer } from './business.ts'
import { askService, decide } from './client.ts'
import { assuntoDoAgendamento, noteOf } from './note.ts'
import { appointmentsAnswer, cancellation, type TavrelAppointment } from './records.ts'
import { lengthOf, minutesOf, timeOf } from './times.ts'

/** The customer's appointments with the business, in Tavrel's order; undefined for an unknown number. */
async function findAppointments({ booking, turn }: Visit): Promise<TavrelAppointment[] | undefined> {
  const customer = await findCustomer(turn.chatId)
  if (!customer) return undefined
  const values = { customer_id: customer.id, uid: booking.negocio!.dadosMasterTavrel.uid }
  try {
    return (await askService('GET /api/appointments', values, appointmentsAnswer)).appointments
  } catch (error) {
    if (isRefusal(error) && error.status === 404) return []
    throw error
  }
}

export async function consultarAgendamentosCliente2(visit: Visit): Promise<Appointment[] | undefined> {
  const appointments = await findAppointments(visit)
  return appointments
    ?.filter(source => Date.parse(startOf(source)) > Date.now())
    .map(source => ({
      id: source.id,
      title: assuntoDoAgendamento(source.note) || visit.texts.appointment,
      start: momentOf(startOf(source)),
      source,
    }))
}

const startOf = ({ date, time }: TavrelAppointment): string => `${date}T${time.split('-')[0]}:00-03:00`

async function stands(visit: Visit, values: Partial<TavrelAppointment>): Promise<boolean> {
  const appointments = (await findAppointments(visit)) ?? []
  const entries = Object.entries(values) as [keyof TavrelAppointment, string | number][]
  return appointments.some(one => entries.every(([key, value]) => String(one[key]) === String(value)))
}

/** One person at no particular place, and no further calendars. */
const usual = {
  location_id: 0,
  sub_location_id: 0,
  group_booking: 0,
  total_person: 1,
  status: 0,
  pay_info: 0,
  sync_calendar: 0,
  sync_calendar_staff: 0,
  sync_calendar_user: 0,
}

export async function criarAgendamento(visit: Visit, slot: Slot): Promise<{ meetLink?: string } | 'taken' | 'refused'> {
  const { booking, turn } = visit
  const customer = await findCustomer(turn.chatId)
  if (!customer) return 'refused'
  const { user_id, uid } = booking.negocio!.dadosMasterTavrel
  const chosen = { ...choiceOf(visit), ...timeOf(slot, lengthOf(booking.dadosClienteTavrel!.service!)) }
  const order = { user_id, business_id: uid, customer_id: customer.id, ...chosen, note: noteOf(visit), ...usual }
  const decision = await decide('GET /api/appointments/create', order, () => stands(visit, chosen))
  if (decision?.success) return { meetLink: decision.meet_link || undefined }
  return decision?.horarios_disponiveis ? 'taken' : 'refused'
}

export async function alterarAgendamento(
  visit: Visit,
  { id, source }: Appointment,
  slot: Slot,
): Promise<'moved' | 'taken' | 'refused'> {
  const { note, time } = source as TavrelAppointment
  // It takes as long as before.
  const moved = timeOf(slot, minutesOf(time).length)
  const change = { appointment_id: id, ...moved, note }
  const decision = await decide('POST /api/appointments/change', change, () => stands(visit, { id, ...moved }))
  if (decision?.success) return 'moved'
  return decision?.horarios_disponiveis ? 'taken' : 'refused'
}

export async function cancelarAgendamento2(visit: Visit, { id }: Appointment): Promise<boolean> {
  const isGone = async () => !(await stands(visit, { id }))
  const decision = await decide('POST /api/appointments/cancel', { id }, isGone, cancellation)
  return decision?.success === true
}
