import { numberOf, readableNumber } from '../../../../shared/phone-numbers.ts'
import { hasReadQuestion, type Outcome, optionForm } from '../../dialogue/index.ts'
import { yesOrNoIn } from '../../words/index.ts'
import { hourOf } from '../rules/clock.ts'
import type { Appointment, Booking } from '../types.ts'
import { type BookingQuestion, type BookingStep, chosenIn, plainNumber, type Visit } from '../visit.ts'
import { titled, worded } from '../wording.ts'
import { leaves } from './leaving.ts'
import { endsPause } from './pause.ts'
import { asksFor, losesHour, slotIn } from './slot.ts'
import { tellOfCancelling, tellOfMove } from './staff.ts'

/** Shows the customer's coming appointments, for a look at them or for choosing one. */
export async function lists(visit: Visit, purpose: 'consultar' | 'cancelar' | 'remarcar'): Promise<Outcome<Booking>> {
  const { booking, calendar, texts, turn } = visit
  const agendamentosGeral = await calendar.appointmentsOf(visit)
  if (!agendamentosGeral) return { next: booking, says: texts.unknownCustomer }
  if (agendamentosGeral.length === 0) {
    return { next: 'end', says: texts.noAppointments(readableNumber(numberOf(turn.chatId))) }
  }
  const isLook = purpose === 'consultar'
  const lines = agendamentosGeral.map((one, place) => {
    const until = isLook && one.end ? ` – ${hourOf(one.end)}` : ''
    return `${place + 1} - ${titled(visit, one)}${until}`
  })
  // No model may leave one out.
  const says = `${await worded(visit, texts.lists[purpose])}\n\n${lines.join('\n')}`
  return { next: isLook ? 'end' : { ...booking, etapa: `${purpose}-escolha`, agendamentosGeral }, says }
}

/** Takes the number of an appointment; 0 leaves. */
const choice = (leads: (visit: Visit, chosen: Appointment) => Outcome<Booking>): BookingQuestion => ({
  form: optionForm,
  plain: plainNumber,
  async takes(answer, visit) {
    const escolhasUsuarios = Number.parseInt(answer, 10)
    if (escolhasUsuarios === 0) return leaves(visit)
    const booking: Booking = { ...visit.booking, escolhasUsuarios }
    const chosen = chosenIn(booking)
    return chosen ? leads({ ...visit, booking }, chosen) : { next: visit.booking, says: visit.texts.invalidChoice }
  },
})

export const chooseToCancel = choice((visit, chosen) => ({
  next: { ...visit.booking, etapa: 'cancelar-confirmacao' },
  says: visit.texts.confirmCancelling(titled(visit, chosen)),
}))

export const chooseToMove = choice((visit, chosen) =>
  asksFor('data', visit.booking, visit.texts.askNewDate(titled(visit, chosen))),
)

/** Has the customer confirm what changes an appointment: only a yes without doubt does. */
const confirmation = (does: BookingStep): BookingQuestion => ({
  form: 'SIM, se ele confirma sem dúvida, NÃO, se ele prefere deixar como está, ou OUTRO, se ele confirma e ainda pergunta algo',
  plain: words => yesOrNoIn(words) && words,
  async takes(answer, visit) {
    const decision = yesOrNoIn(answer)
    if (decision === 'no') return leaves(visit)
    return decision === 'yes' && hasReadQuestion(visit.turn) ? does(visit) : { next: visit.booking }
  },
})

export const cancel = confirmation(async visit => {
  const { booking, calendar, texts, turn } = visit
  const appointment = chosenIn(booking)!
  if (!(await calendar.cancels(visit, appointment))) return { next: 'end', says: texts.notCancelled }
  endsPause(turn.chatId)
  tellOfCancelling(visit, appointment)
  return { next: 'end', says: await worded(visit, texts.cancelled) }
})

export const move = confirmation(async visit => {
  const { booking, calendar, texts } = visit
  const result = await calendar.moves(visit, chosenIn(booking)!, slotIn(visit))
  if (result === 'taken') return losesHour(visit)
  if (result === 'refused') return { next: 'end', says: texts.notMoved }
  tellOfMove(visit)
  return { next: 'end', says: await worded(visit, texts.moved) }
})
