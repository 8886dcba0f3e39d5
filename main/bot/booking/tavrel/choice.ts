import { config } from '../../../config.ts'
import type { Outcome } from '../../dialogue/index.ts'
import type { Turn } from '../../turn.ts'
import { answerOf } from '../answers.ts'
import type { Visit } from '../calendar.ts'
import { asksDay } from '../road/slot.ts'
import type { Booking } from '../types.ts'
import { worded } from '../wording.ts'
import { findCustomer, findServices } from './look-ups.ts'
import { questions } from './texts.ts'

/** Begins a new appointment: the customer books on Tavrel's page or here, as the owner likes it. */
export async function startsBooking(visit: Visit): Promise<Outcome<Booking>> {
  if (visit.settings.DIRECIONAR_AGENDAMENTOS_PARA_TAVREL) return { next: 'end', says: pageOf(visit) }
  return { next: { ...visit.booking, etapa: 'modo' }, says: await worded(visit, questions.askMode()) }
}

/** Where the business takes bookings of its own. */
const pageOf = ({ booking }: Visit): string => `${config.PEXARO_BOOKING_URL}/${booking.negocio!.dadosMasterTavrel.slug}`

/** Takes where the customer wants to book. Here, whoever Tavrel does not know yet is registered first. */
export async function mode(visit: Visit): Promise<Outcome<Booking>> {
  const { booking, turn } = visit
  const answer = answerOf(turn).trim()
  if (answer === '1') return { next: 'end', says: pageOf(visit) }
  if (answer !== '2') return { next: booking, says: await worded(visit, questions.askMode()) }
  if (!turn.chatId.endsWith('@lid')) return findsCustomer(visit)
  return { next: { ...booking, etapa: 'cadastro-telefone' }, says: await worded(visit, questions.askPhone()) }
}

/** Goes on with a customer whom Tavrel knows, or begins to register him. */
export async function findsCustomer(visit: Visit): Promise<Outcome<Booking>> {
  if (await findCustomer(visit)) return offersStaff(visit)
  return { next: { ...visit.booking, etapa: 'cadastro-nome' }, says: await worded(visit, questions.askName()) }
}

export async function offersStaff(visit: Visit): Promise<Outcome<Booking>> {
  const { booking } = visit
  const { funcionariosDoMasterTavrel } = booking.negocio!
  if (funcionariosDoMasterTavrel.length === 0) return { next: 'end', says: await worded(visit, questions.noStaff()) }
  const list = numbered(funcionariosDoMasterTavrel)
  const says = await worded(visit, questions.whichStaff(list))
  return { next: { ...booking, etapa: 'profissional' }, says }
}

/** Takes the member of staff, and offers the services of the business. */
export async function staff(visit: Visit): Promise<Outcome<Booking>> {
  const { booking, turn } = visit
  const chosen = chosenFrom(booking.negocio!.funcionariosDoMasterTavrel, turn)
  if (!chosen) return { next: booking, says: await worded(visit, questions.notOnList('profissional', turn.typedText)) }
  const servicosMapeados = await findServices(booking.negocio!)
  if (servicosMapeados.length === 0) return { next: 'end', says: await worded(visit, questions.noServices()) }
  const dadosClienteTavrel = { ...booking.dadosClienteTavrel, staff_id: chosen.id }
  const next: Booking = { ...booking, etapa: 'servico', servicosMapeados, dadosClienteTavrel }
  const list = numbered(servicosMapeados)
  return { next, says: await worded(visit, questions.whichService(list)) }
}

/** Takes the service, and asks for the day. */
export async function service(visit: Visit): Promise<Outcome<Booking>> {
  const { booking, turn } = visit
  const chosen = chosenFrom(booking.servicosMapeados!, turn)
  if (!chosen) return { next: booking, says: await worded(visit, questions.notOnList('serviço', turn.typedText)) }
  const dadosClienteTavrel = { ...booking.dadosClienteTavrel, service: chosen }
  return asksDay({ ...visit, booking: { ...booking, dadosClienteTavrel } }, questions.askDate(chosen.name))
}

const numbered = (list: { name: string }[]): string => list.map(({ name }, place) => `${place + 1}. ${name}`).join('\n')

/** The entry whose number the customer has written, and nothing else. */
function chosenFrom<T>(list: T[], turn: Turn): T | undefined {
  const answer = answerOf(turn).trim()
  return /^\d+$/.test(answer) ? list[Number(answer) - 1] : undefined
}
