import { hidesNumber, numberOf, readableNumber } from '../../../../shared/phone-numbers.ts'
import { type ChatAddress, expectCustomer } from '../../chat/index.ts'
import type { Outcome } from '../../dialogue/index.ts'
import { callStaff } from '../../notices/index.ts'
import type { Visit } from '../calendar.ts'
import { dayOf, hourOf } from '../rules/clock.ts'
import { staffTextsOf } from '../texts/index.ts'
import type { Appointment, Booking } from '../types.ts'
import { timeAsRead, worded } from '../wording.ts'

/** What a customer may want of an appointment that he has. */
export type Purpose = 'cancelar' | 'remarcar'

/** Shows the customer's coming appointments, for a look at them or for choosing one. */
export async function lists(visit: Visit, purpose: 'consultar' | Purpose): Promise<Outcome<Booking>> {
  const { booking, calendar, turn } = visit
  const hidden = calendar.hides?.(visit)
  if (hidden) return { next: 'end', says: hidden }
  const agendamentosGeral = await calendar.appointmentsOf(visit)
  if (!agendamentosGeral) return findsNobody(visit)
  expectAt(turn, agendamentosGeral)
  if (agendamentosGeral.length === 0) return findsNone(visit)
  if (purpose === 'consultar') {
    const list = agendamentosGeral.map((one, position) => lineOf(visit, one, position) + endOf(visit, one))
    return { next: 'end', says: await worded(visit, 'appointments', list.join('\n')) }
  }
  const list = agendamentosGeral.map((one, position) => lineOf(visit, one, position)).join('\n')
  const next: Booking = { ...booking, etapa: `${purpose}-escolha`, agendamentosGeral }
  return { next, says: await worded(visit, purpose === 'cancelar' ? 'whichToCancel' : 'whichToMove', list) }
}

/** Who is unknown may still book. */
const findsNobody = async (visit: Visit): Promise<Outcome<Booking>> => ({
  next: { ...visit.booking, seemsEnough: false },
  ...(await hasStaffLook(visit, await worded(visit, 'unknownCustomer'))),
})

async function findsNone(visit: Visit): Promise<Outcome<Booking>> {
  const { chatId, instanceId } = visit.turn
  if (hidesNumber(chatId)) {
    const owes = await callStaff(visit.turn, staffTextsOf(instanceId).hidesNumber)
    return { next: 'end', says: await worded(visit, owes ? 'hidesNumber' : 'hidesNumberAlone'), owes }
  }
  const none = await worded(visit, 'noAppointments', readableNumber(numberOf(chatId)))
  return { next: 'end', ...(await hasStaffLook(visit, none)) }
}

/** The staff may have entered an appointment by the customer's first name alone, or with his daughter's number. */
async function hasStaffLook({ texts, turn }: Visit, says: string): Promise<Pick<Outcome<Booking>, 'says' | 'owes'>> {
  const owes = await callStaff(turn, staffTextsOf(turn.instanceId).notFound)
  return { says: owes ? `${says}\n\n${texts.staffLooks}` : says, owes }
}

/** The last of his appointments counts; one of a whole day has no time. */
export const expectAt = (customer: ChatAddress, appointments: Appointment[]): void =>
  expectCustomer(customer, Math.max(0, ...appointments.map(({ start }) => (start ? Date.parse(start) : 0))))

const lineOf = (visit: Visit, { title, start }: Appointment, position: number): string =>
  `${position + 1} - **${title}**${start ? `: ${timeAsRead(visit, start)}` : ''}`

/** Most end on the day on which they begin. */
function endOf(visit: Visit, { start, end }: Appointment): string {
  if (!start || !end) return ''
  return ` – ${dayOf(end) === dayOf(start) ? hourOf(end) : timeAsRead(visit, end)}`
}
