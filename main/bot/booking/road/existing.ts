import type { Outcome } from '../../dialogue/index.ts'
import { chosenNumber, isYes, wishIn } from '../answers.ts'
import type { BookingStep, Sentence, Sentences, Visit } from '../calendar.ts'
import { dayOf, hourOf } from '../rules/clock.ts'
import { shown } from '../rules/dates.ts'
import { texts } from '../texts.ts'
import type { Appointment, Booking, Etapa } from '../types.ts'
import { noted, worded } from '../wording.ts'
import { slotIn, slotRefusal } from './slot.ts'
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

const chosenIn = ({ agendamentosGeral, escolhasUsuarios = 0 }: Booking): Appointment | undefined =>
  agendamentosGeral[escolhasUsuarios - 1]

/** Takes the confirmation, and cancels. */
export async function cancel(visit: Visit): Promise<Outcome<Booking>> {
  const { booking, calendar, turn } = visit
  const { sentences } = calendar
  if (!isYes(turn)) return { next: 'end', says: await worded(visit, sentences.cancellingDropped()) }
  const appointment = chosenIn(booking)
  if (!appointment) return { next: booking, says: await worded(visit, sentences.choiceGone()) }
  const isCancelled = await calendar.cancels(visit, appointment)
  if (!isCancelled) return { next: 'end', says: await worded(visit, sentences.notCancelled()) }
  tellOfCancelling(visit, appointment)
  return { next: 'end', says: await worded(visit, sentences.cancelled()) }
}

export const newDate: BookingStep = visit => takesNew(visit, visit.calendar.sentences.invalidDate)

export const newTime: BookingStep = visit => takesNew(visit, visit.calendar.sentences.invalidTime)

/** Takes the day and the hour to which an appointment is moved; whether they are open is tested together. */
async function takesNew(visit: Visit, refusal: Sentences['invalidDate']): Promise<Outcome<Booking> | undefined> {
  const { booking, calendar, turn } = visit
  const { day, hour, isQuestion } = await wishIn(visit)
  if (isQuestion) return undefined
  const next: Booking = { ...booking, data: day ?? booking.data }
  if (hour && next.data) return takesNewHour({ ...visit, booking: next }, hour)
  if (!day) return { next: booking, says: await worded(visit, refusal(turn.typedText)) }
  const question = await worded(visit, calendar.sentences.askNewTime(day))
  return { next: { ...next, etapa: 'remarcar-hora' }, says: `${noted(visit, day)}\n\n${question}` }
}

async function takesNewHour({ booking, ...visit }: Visit, hora: string): Promise<Outcome<Booking>> {
  const asking: Visit = { ...visit, booking: { ...booking, etapa: 'remarcar-hora', hora } }
  const appointment = chosenIn(booking)!
  const refusal = await slotRefusal(asking, appointment)
  if (refusal) return refusal
  const question = visit.calendar.sentences.confirmMove(appointment, slotIn(asking))
  return { next: { ...asking.booking, etapa: 'remarcar-confirmacao' }, says: await worded(asking, question) }
}

/** Takes the confirmation, and moves the appointment. */
export async function move(visit: Visit): Promise<Outcome<Booking>> {
  const { booking, calendar, turn } = visit
  const { sentences } = calendar
  if (!isYes(turn)) return { next: 'end', says: await worded(visit, sentences.moveDropped()) }
  const appointment = chosenIn(booking)
  if (!appointment) return { next: booking, says: await worded(visit, sentences.choiceGone()) }
  const slot = slotIn(visit)
  const result = await calendar.moves(visit, appointment, slot)
  if (result === 'moved') {
    tellOfMove(visit)
    return { next: 'end', says: await worded(visit, sentences.moved()) }
  }
  if (result === 'taken') {
    return {
      next: { ...booking, etapa: 'remarcar-hora' },
      says: await worded(visit, sentences.taken(booking.hora, [])),
    }
  }
  const next: Booking | 'end' = result === 'kept' ? { ...booking, agendamentosGeral: [] } : 'end'
  return { next, says: await worded(visit, sentences.notMoved()) }
}
