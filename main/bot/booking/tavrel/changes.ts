import { delay } from '../../../timing.ts'
import type { Visit } from '../calendar.ts'
import { adicionarMinutos, dayOf, hourOf } from '../rules/clock.ts'
import type { Appointment, Slot } from '../types.ts'
import { stands } from './appointments.ts'
import { choiceOf } from './availability.ts'
import { askService, isRefusal, type Request, type Values } from './client.ts'
import { findCustomer, findServices } from './look-ups.ts'
import { noteOf } from './note.ts'
import { type Decision, decision, lengthAnswer, type ServiceLength, type TavrelAppointment } from './records.ts'

/**
 * Has Tavrel change something, and gives what it says; undefined where it refuses the request itself. Answers get lost,
 * and what is asked for twice may be refused the second time: `isDone` then looks at what Tavrel holds. A look-up that
 * fails says nothing about the change.
 */
export async function decide(
  request: Request,
  values: Values,
  isDone: () => Promise<boolean>,
  isYes = ({ success }: Decision) => Boolean(success),
): Promise<Decision | undefined> {
  const [result] = await Promise.allSettled([askService(request, values, decision)])
  const isAccepted = result.status === 'fulfilled' && isYes(result.value)
  if (result.status === 'rejected') console.warn(`⚠️ ${request} falhou no Quendra:`, result.reason)
  else console.log(`📅 ${request}: o Quendra ${isAccepted ? 'aceitou' : 'não confirmou'}`)
  if (isAccepted) return { ...result.value, success: true }
  if (await isDone().catch(() => false)) return { success: true }
  if (result.status === 'fulfilled') return result.value
  if (isRefusal(result.reason)) return undefined
  throw result.reason
}

export async function criarAgendamento(visit: Visit, slot: Slot): Promise<{ meetLink?: string } | 'taken' | 'refused'> {
  const { booking } = visit
  const chosen = { ...choiceOf(visit), ...timeOf(slot, booking.dadosClienteTavrel!.service!) }
  const isBooked = () => stands(visit, chosen)
  // An earlier attempt may have got through, and only its answer was lost.
  if (await isBooked()) return {}
  const customer = await findCustomer(visit)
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

const LOOKS_AFTER_MS = [0, 1000, 4000]

/** "unsure": Tavrel has accepted it, and goes on showing the appointment. */
export async function cancelarAgendamento2(
  visit: Visit,
  { id }: Appointment,
): Promise<'cancelled' | 'refused' | 'unsure'> {
  const isShown = () => stands(visit, { id })
  const cancelling = 'POST /api/appointments/cancel'
  // Tavrel confirms by naming no error.
  const answer = await decide(
    cancelling,
    { id },
    async () => !(await isShown()),
    one => one.success ?? !one.error,
  )
  if (!answer?.success) return 'refused'
  for (const pauseMs of LOOKS_AFTER_MS) {
    await delay(pauseMs)
    if (!(await isShown().catch(() => false))) return 'cancelled'
    await askService(cancelling, { id }, decision).catch(() => {})
  }
  return 'unsure'
}

/** The service of an appointment that is moved. Its look-up takes a token, which not every owner has; the list takes none. */
async function findService({ booking, settings }: Visit, id: string | number): Promise<ServiceLength | undefined> {
  const lookUp = askService('GET /api/service', { id }, lengthAnswer, settings.TAVREL_TOKEN)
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
