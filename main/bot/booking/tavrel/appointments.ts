import { isNamedIn } from '../answers.ts'
import type { Visit } from '../calendar.ts'
import { momentOf } from '../rules/clock.ts'
import type { Appointment } from '../types.ts'
import { askService, isRefusal } from './client.ts'
import { findCustomer, findServices } from './look-ups.ts'
import { assuntoDoAgendamento } from './note.ts'
import { appointmentsAnswer, type TavrelAppointment } from './records.ts'

/**
 * The customer's appointments with the business that are not over, in Tavrel's order: who is late still has his. Undefined
 * for an unknown number.
 */
async function findAppointments(visit: Visit): Promise<TavrelAppointment[] | undefined> {
  const customer = await findCustomer(visit)
  if (!customer) return undefined
  const values = { customer_id: customer.id, uid: visit.booking.negocio!.dadosMasterTavrel.uid }
  try {
    const { appointments } = await askService('GET /api/appointments', values, appointmentsAnswer)
    return appointments.filter(one => Date.parse(endOf(one)) > Date.now())
  } catch (error) {
    if (isRefusal(error) && error.status === 404) return []
    throw error
  }
}

const startOf = ({ date, time }: TavrelAppointment): string => `${date}T${time?.split('-')[0]}:00-03:00`
const endOf = ({ date, time }: TavrelAppointment): string => `${date}T${time?.split('-').at(-1)}:00-03:00`

export async function consultarAgendamentosCliente2(visit: Visit): Promise<Appointment[] | undefined> {
  const appointments = await findAppointments(visit)
  if (!appointments) return undefined
  const titles = await titlesOf(visit, appointments)
  return appointments.map((source, position) => ({
    id: source.id,
    title: titles[position]!,
    start: momentOf(startOf(source)),
    source,
  }))
}

/** Those that say nothing of themselves are called by their service. */
async function titlesOf({ booking, texts }: Visit, appointments: TavrelAppointment[]): Promise<string[]> {
  const titles = appointments.map(({ note }) => assuntoDoAgendamento(note))
  const services = titles.every(Boolean) ? [] : await findServices(booking.negocio!).catch(() => [])
  const named = (list: { id: string | number; name: string }[], id: string | number) =>
    list.find(one => String(one.id) === String(id))?.name
  const { funcionariosDoMasterTavrel: staffs } = booking.negocio!
  // Two brothers may have the same hour, and "passa pro Caio às 13h" moves nothing to Caio.
  const isWithSeveral = new Set(appointments.map(({ staff_id }) => String(staff_id))).size > 1
  const saysStaff = isWithSeveral || isNamedIn(booking.pedido, staffs)
  return appointments.map(({ service_id, staff_id }, position) => {
    const title = titles[position] || named(services, service_id) || texts.appointment
    const staff = saysStaff && named(staffs, staff_id)
    return staff ? texts.with(title, staff) : title
  })
}

/** Whether the customer has an appointment with these values, as Tavrel holds it. */
export async function stands(visit: Visit, values: Partial<TavrelAppointment>): Promise<boolean> {
  const appointments = (await findAppointments(visit)) ?? []
  const entries = Object.entries(values) as [keyof TavrelAppointment, string | number][]
  return appointments.some(one => entries.every(([key, value]) => String(one[key]) === String(value)))
}
