import type { Visit } from '../calendar.ts'
import { chosenIn } from '../road/hours.ts'
import { adicionarMinutos, dayOf, hourOf, momentOf } from '../rules/clock.ts'
import type { Appointment, Slot } from '../types.ts'
import { askService, decide } from './client.ts'
import { findCustomer, findServices } from './look-ups.ts'
import { assuntoDoAgendamento, noteOf } from './note.ts'
import {
  appointmentsAnswer,
  type Decision,
  decision,
  lengthAnswer,
  type ServiceLength,
  type TavrelAppointment,
} from './records.ts'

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

/** The customer's coming appointments with the business, in Tavrel's order; undefined for an unknown number. */
export async function consultarAgendamentosCliente2({ booking, turn }: Visit): Promise<Appointment[] | undefined> {
  const customer = await findCustomer(turn.chatId)
  if (!customer) return undefined
  const { uid } = booking.negocio!.dadosMasterTavrel
  const values = { customer_id: customer.id, uid }
  const { appointments } = await askService('GET /api/appointments', values, appointmentsAnswer)
  return appointments.filter(one => Date.parse(startOf(one)) > Date.now()).map(asAppointment)
}

const startOf = ({ date, time }: TavrelAppointment): string => `${date}T${time?.split('-')[0]}:00-03:00`

const asAppointment = (source: TavrelAppointment): Appointment => ({
  id: source.id,
  title: assuntoDoAgendamento(source.note),
  start: momentOf(startOf(source)),
  source,
})

export async function criarAgendamento(visit: Visit, slot: Slot): Promise<{ meetLink?: string } | 'taken' | 'refused'> {
  const { booking, turn } = visit
  const chosen = { ...choiceOf(visit), ...timeOf(slot, booking.dadosClienteTavrel!.service!) }
  const isBooked = () => stands(visit, chosen)
  // An earlier attempt may have got through, and only its answer was lost.
  if (await isBooked()) return {}
  const customer = await findCustomer(turn.chatId)
  if (!customer) return 'refused'
  const { user_id, uid } = booking.negocio!.dadosMasterTavrel
  const order = { user_id, business_id: uid, customer_id: customer.id, ...chosen, note: noteOf(visit), ...usual }
  const decision = await decide('GET /api/appointments/create', order, isBooked)
  if (decision?.success) return { meetLink: decision.meet_link ?? undefined }
  return decision?.horarios_disponiveis ? 'taken' : 'refused'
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

export async function alterarAgendamento(
  visit: Visit,
  { id, source }: Appointment,
  slot: Slot,
): Promise<'moved' | 'taken' | 'refused'> {
  const { note, service_id } = source as TavrelAppointment
  const service = await findService(visit, service_id)
  if (!service) return 'refused'
  const moved = timeOf(slot, service)
  const change = { appointment_id: id, ...moved, note: note ?? '' }
  const decision = await decide('POST /api/appointments/change', change, () => stands(visit, { id, ...moved }))
  if (decision?.success) return 'moved'
  return decision?.horarios_disponiveis ? 'taken' : 'refused'
}

export async function cancelarAgendamento2(visit: Visit, { id }: Appointment): Promise<boolean> {
  const decision = await decide('POST /api/appointments/cancel', { id }, async () => !(await stands(visit, { id })))
  // Tavrel confirms by naming no error.
  return decision !== undefined && (decision.success ?? !decision.error)
}

/** Whether the customer has a coming appointment with these values, as Tavrel holds it. */
async function stands(visit: Visit, values: Partial<TavrelAppointment>): Promise<boolean> {
  const appointments = (await consultarAgendamentosCliente2(visit)) ?? []
  const entries = Object.entries(values) as [keyof TavrelAppointment, string | number][]
  return appointments.some(({ source }) =>
    entries.every(([key, value]) => String((source as TavrelAppointment)[key]) === String(value)),
  )
}

/** The service of an appointment that is moved. Its look-up takes a token, which not every owner has; the list takes none. */
async function findService({ booking, instance }: Visit, id: string | number): Promise<ServiceLength | undefined> {
  const lookUp = askService('GET /api/service', { id }, lengthAnswer, instance.TAVREL_TOKEN)
  const [service] = await lookUp.catch(() => [])
  return service ?? (await findServices(booking.negocio!)).find(other => String(other.id) === String(id))
}

const minutesIn: Record<string, number> = { hour: 60, minute: 1 }

/** A time that is as long as the service takes, in Tavrel's form. */
function timeOf({ dataInicio }: Slot, { duration, duration_type }: ServiceLength) {
  const start = hourOf(dataInicio)
  const minutes = duration * (minutesIn[duration_type] ?? 0)
  return { date: dayOf(dataInicio), time: `${start}-${adicionarMinutos(start, `00:${minutes}`)}` }
}
