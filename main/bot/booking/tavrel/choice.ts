import { hidesNumber } from '../../../../shared/phone-numbers.ts'
import { config } from '../../../config.ts'
import type { Answer, Outcome } from '../../dialogue/index.ts'
import { choiceIn, entryAsked, entryCalled, isNamedIn } from '../answers.ts'
import type { BookingQuestion, Colleague, Visit } from '../calendar.ts'
import { leaves } from '../road/leaving.ts'
import { asksDay, takesDay } from '../road/slot.ts'
import type { Booking } from '../types.ts'
import { worded } from '../wording.ts'
import { findCustomer, findServices } from './look-ups.ts'
import type { TavrelService } from './records.ts'

/** Begins a new appointment: the customer books on Tavrel's page or here, as the owner likes it. */
export async function startsBooking(visit: Visit): Promise<Outcome<Booking>> {
  if (visit.settings.DIRECIONAR_AGENDAMENTOS_PARA_TAVREL) return { next: 'end', says: pageOf(visit) }
  return { next: { ...visit.booking, etapa: 'modo' }, says: await worded(visit, 'askMode') }
}

/** Where the business takes bookings of its own. */
const pageOf = ({ booking }: Visit): string => `${config.PEXARO_BOOKING_URL}/${booking.negocio!.dadosMasterTavrel.slug}`

/** Takes where the customer wants to book. Here, whoever Tavrel does not know yet is registered first. */
export const mode: BookingQuestion = {
  expects: entryAsked('onde ele quer agendar'),
  async takes(visit, answer) {
    if (answer.is === 'no') return leaves(visit)
    const { number, booking } = choiceIn(visit, answer)
    if (number === 1) return { next: 'end', says: pageOf(visit) }
    if (number !== 2) return { next: visit.booking, says: await worded(visit, 'askMode') }
    if (!hidesNumber(visit.turn.chatId)) return findsCustomer({ ...visit, booking })
    return { next: { ...booking, etapa: 'cadastro-telefone' }, says: await worded(visit, 'askPhone') }
  },
}

/** Goes on with a customer whom Tavrel knows, or begins to register him. */
export async function findsCustomer(visit: Visit): Promise<Outcome<Booking>> {
  if (await findCustomer(visit)) return offersStaff(visit)
  return { next: { ...visit.booking, etapa: 'cadastro-nome' }, says: await worded(visit, 'askName') }
}

/**
 * Has the customer choose who serves him. Where he has named somebody, a model reads first whether he wants him: "tiago sexta
 * 18h" or "qualquer um menos o Tiago".
 */
export async function offersStaff(visit: Visit): Promise<Outcome<Booking>> {
  const { booking } = visit
  const { funcionariosDoMasterTavrel: staffs } = booking.negocio!
  if (staffs.length === 0) return { next: 'end', says: await worded(visit, 'noStaff') }
  return {
    next: { ...booking, etapa: 'profissional' },
    says: await worded(visit, 'whichStaff', numbered(staffs)),
    rest: isNamedIn(booking.pedido, staffs) ? booking.pedido : undefined,
  }
}

export const staff: BookingQuestion = {
  expects: entryAsked(
    'com que profissional da lista ele quer agendar (se tanto faz, com o primeiro)',
    (words, { negocio }) => entryCalled(negocio!.funcionariosDoMasterTavrel, words),
  ),
  async takes(visit, answer) {
    if (answer.is === 'no') return leaves(visit)
    const { number = 0, booking } = choiceIn(visit, answer)
    const chosen = booking.negocio!.funcionariosDoMasterTavrel[number - 1]
    if (!chosen) return { next: visit.booking, says: await notOnList(visit), isRemark: true }
    return offersServices({ ...visit, booking }, chosen.id)
  },
  again: notOnList,
}

/** Has him choose a service in the same way: "barba e cabelo" is more than the barba of the list. */
async function offersServices({ booking, ...visit }: Visit, staff_id: string | number): Promise<Outcome<Booking>> {
  const servicosMapeados = await findServices(booking.negocio!)
  const dadosClienteTavrel = { ...booking.dadosClienteTavrel, staff_id }
  const next: Booking = { ...booking, etapa: 'servico', servicosMapeados, dadosClienteTavrel }
  const asking: Visit = { ...visit, booking: next }
  if (servicosMapeados.length === 0) return { next: 'end', says: await worded(asking, 'noServices') }
  return {
    next,
    says: await worded(asking, 'whichService', numbered(servicosMapeados)),
    rest: isNamedIn(booking.pedido, servicosMapeados) ? booking.pedido : undefined,
  }
}

export const service: BookingQuestion = {
  expects: entryAsked('que serviço da lista ele quer', (words, { servicosMapeados }) =>
    entryCalled(servicosMapeados!, words),
  ),
  async takes(visit, answer) {
    if (answer.is === 'no') return leaves(visit)
    const { number = 0, booking } = choiceIn(visit, answer)
    const chosen = booking.servicosMapeados![number - 1]
    if (!chosen) return { next: visit.booking, says: await notOnList(visit), isRemark: true }
    return takesService({ ...visit, booking }, chosen)
  },
  again: notOnList,
}

function takesService({ booking, ...visit }: Visit, service: TavrelService): Promise<Outcome<Booking>> {
  const dadosClienteTavrel = { ...booking.dadosClienteTavrel, service }
  const asking: Visit = { ...visit, booking: { ...booking, dadosClienteTavrel } }
  const { data, hora, quando } = booking
  return data && !quando ? takesDay(asking, data, hora) : asksDay(asking, 'askDate')
}

/** The word that stands for the wish for another service, which he may have at any later question: "não é corte, é barba". */
export const OTHER_SERVICE = 'TROCA'

/** What a model has to know to find it in his words. An appointment that moves keeps its service. */
export const otherServiceAsked = (booking: Booking): Record<string, string> => {
  const { dadosClienteTavrel, escolhasUsuarios, servicosMapeados = [] } = booking
  const chosen = dadosClienteTavrel?.service
  const others = servicosMapeados.filter(({ id }) => id !== chosen?.id).map(({ name }) => name)
  if (!chosen || escolhasUsuarios || others.length === 0) return {}
  return {
    [OTHER_SERVICE]: `ele não quer "${chosen.name}", mas outro serviço no lugar: ${others.join(', ')} (depois da palavra, só o nome do serviço)`,
  }
}

/** Goes on with the service that he wants instead, on the day and at the hour that he has chosen. */
export async function changesService(visit: Visit, { rest = '' }: Answer): Promise<Outcome<Booking>> {
  const { dadosClienteTavrel, servicosMapeados } = visit.booking
  const number = entryCalled(servicosMapeados!, rest)
  if (number) return takesService(visit, servicosMapeados![number - 1]!)
  return offersServices({ ...visit, booking: { ...visit.booking, pedido: '' } }, dadosClienteTavrel!.staff_id!)
}

function notOnList(visit: Visit): Promise<string> {
  return worded(visit, 'notOnList')
}

const numbered = (list: { name: string }[]): string => list.map(({ name }, place) => `${place + 1}. ${name}`).join('\n')

/** For an appointment that moves nobody else can be chosen. */
export function colleaguesOf(booking: Booking): Colleague[] {
  const { dadosClienteTavrel, escolhasUsuarios, negocio } = booking
  if (!dadosClienteTavrel?.service || escolhasUsuarios) return []
  const others = negocio!.funcionariosDoMasterTavrel.filter(({ id }) => id !== dadosClienteTavrel.staff_id)
  return others.map(({ id, name }) => ({
    name,
    booking: { ...booking, dadosClienteTavrel: { ...dadosClienteTavrel, staff_id: id } },
  }))
}

/** "Corte com Bia" */
export function nameOf({ booking, texts }: Visit): string | undefined {
  const { dadosClienteTavrel, escolhasUsuarios, negocio } = booking
  const { service, staff_id } = dadosClienteTavrel ?? {}
  const staff = negocio?.funcionariosDoMasterTavrel.find(({ id }) => id === staff_id)
  return service && staff && !escolhasUsuarios ? texts.with(service.name, staff.name) : undefined
}
