import type { Outcome } from '../../dialogue/index.ts'
import { callStaff } from '../../notices/index.ts'
import { chosenNumber, isYes } from '../answers.ts'
import type { Sentence, Visit } from '../calendar.ts'
import { dayOf, hourOf } from '../rules/clock.ts'
import { shown } from '../rules/dates.ts'
import { titled } from '../sentences.ts'
import { texts } from '../texts.ts'
import type { Appointment, Booking, Etapa } from '../types.ts'
import { worded } from '../wording.ts'
import { asksHour, chosenIn } from './hours.ts'
import { endsPause } from './pause.ts'
import { slotIn } from './refusal.ts'
import { tellOfCancelling, tellOfMove } from './staff.ts'

/** Shows the customer's coming appointments, for a look at them or for choosing one. */
export async function lists(visit: Visit, purpose: 'consultar' | 'cancelar' | 'remarcar'): Promise<Outcome<Booking>> {
  const { booking, calendar, turn } = visit
  const { sentences } = calendar
  const agendamentosGeral = await calendar.appointmentsOf(visit)
  if (!agendamentosGeral) return { next: booking, says: await worded(visit, texts.unknownCustomer) }
  if (agendamentosGeral.length === 0) {
    return { next: 'end', says: await worded(visit, sentences.noAppointments(purpose, turn.chatId)) }
  }
  if (purpose === 'consultar') {
    const list = agendamentosGeral.map((appointment, position) => lineOf(appointment, position) + endOf(appointment))
    return { next: 'end', says: await worded(visit, sentences.appointments(list.join('\n'))) }
  }
  const list = agendamentosGeral.map(lineOf).join('\n')
  const question = purpose === 'cancelar' ? sentences.whichToCancel(list) : sentences.whichToMove(list)
  const next: Booking = { ...booking, etapa: `${purpose}-escolha`, agendamentosGeral }
  return { next, says: await worded(visit, question) }
}

const lineOf = ({ title, start }: Appointment, position: number): string =>
  `${position + 1} - **${title}**${start ? `: ${shown(start)}` : ''}`

/** Most end on the day on which they begin. */
function endOf({ start, end }: Appointment): string {
  if (!start || !end) return ''
  return ` – ${dayOf(end) === dayOf(start) ? hourOf(end) : shown(end)}`
}

export const chooseToCancel = (visit: Visit): Promise<Outcome<Booking>> =>
  chooses(visit, 'cancelar-confirmacao', visit.calendar.sentences.confirmCancelling)

export const chooseToMove = (visit: Visit): Promise<Outcome<Booking>> =>
  chooses(visit, 'remarcar-data', visit.calendar.sentences.askNewDate)

/** Takes the number of an appointment; 0 leaves. */
async function chooses(
  visit: Visit,
  etapa: Etapa,
  question: (appointment: Appointment) => Sentence,
): Promise<Outcome<Booking>> {
  const { booking, calendar, turn } = visit
  const escolhasUsuarios = chosenNumber(turn)
  if (escolhasUsuarios === 0) return { next: 'end', says: await worded(visit, calendar.sentences.backToMenu()) }
  const next: Booking = { ...booking, etapa, escolhasUsuarios }
  const appointment = chosenIn(next)
  if (!appointment)
    return { next: booking, says: await worded(visit, calendar.sentences.invalidChoice(turn.typedText)) }
  return { next, says: await worded(visit, question(appointment)) }
}

/** Takes the confirmation, and cancels. */
export async function cancel(visit: Visit): Promise<Outcome<Booking>> {
  const { booking, calendar, turn } = visit
  const { sentences } = calendar
  if (!isYes(turn)) return { next: 'end', says: await worded(visit, sentences.cancellingDropped()) }
  const appointment = chosenIn(booking)
  if (!appointment) return { next: booking, says: await worded(visit, sentences.choiceGone()) }
  const result = await calendar.cancels(visit, appointment)
  if (result === 'refused') return { next: 'end', says: await worded(visit, sentences.notCancelled()) }
  endsPause(turn.chatId)
  if (result === 'unsure') {
    const news = `Um cliente cancelou ${titled(appointment)}, que ainda aparece na agenda. Confira, por favor.`
    const owes = await callStaff(turn, news)
    return { next: 'end', says: await worded(visit, owes ? texts.doubtful : texts.doubtfulAlone), owes }
  }
  tellOfCancelling(visit, appointment)
  return { next: 'end', says: await worded(visit, sentences.cancelled()) }
}

/** Takes the confirmation, and moves the appointment. */
export async function move(visit: Visit): Promise<Outcome<Booking>> {
  const { booking, calendar, turn } = visit
  const { sentences } = calendar
  if (!isYes(turn)) return { next: 'end', says: await worded(visit, sentences.moveDropped()) }
  const appointment = chosenIn(booking)
  if (!appointment) return { next: booking, says: await worded(visit, sentences.choiceGone()) }
  const result = await calendar.moves(visit, appointment, slotIn(visit))
  if (result === 'moved') {
    tellOfMove(visit)
    return { next: 'end', says: await worded(visit, sentences.moved()) }
  }
  if (result === 'taken') return asksHour(visit, sentences.taken(booking.hora))
  const next: Booking | 'end' = result === 'kept' ? { ...booking, agendamentosGeral: [] } : 'end'
  return { next, says: await worded(visit, sentences.notMoved()) }
}
