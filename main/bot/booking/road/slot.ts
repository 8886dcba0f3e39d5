import type { Outcome } from '../../dialogue/index.ts'
import { readWish, wishIn } from '../answers.ts'
import type { BookingStep, Sentence, Visit } from '../calendar.ts'
import { verificarDisponibilidadeData, weekShown } from '../rules/opening.ts'
import type { Booking } from '../types.ts'
import { noted, worded } from '../wording.ts'
import { nextQuestion } from './details.ts'
import { asksHour, chosenIn, stagesOf } from './hours.ts'
import { isInPause, pauseNamed } from './pause.ts'
import { slotIn, slotRefusal } from './refusal.ts'

/** Asks for the day of a new appointment, unless the customer's first message has named it: "um corte para quinta". */
export async function asksDay(visit: Visit, question: Sentence): Promise<Outcome<Booking>> {
  const next: Booking = { ...visit.booking, etapa: 'data' }
  const named = readWish(visit, next.pedido, 'O cliente pediu um agendamento com esta mensagem')
  const [{ day, hour }, says] = await Promise.all([named, worded(visit, question)])
  return day ? takesDay({ ...visit, booking: next }, day, hour) : { next, says }
}

export const date: BookingStep = visit =>
  takes(visit, async () => {
    const { booking, calendar, turn } = visit
    const refusal = await worded(visit, calendar.sentences.invalidDate(turn.typedText))
    if (namesNumber(visit)) return { next: booking, says: refusal }
    const week = await worded(visit, weekShown(calendar.openingFor(visit)))
    return { next: booking, says: `${week}\n\n${refusal}` }
  })

export const time: BookingStep = visit =>
  takes(visit, () => {
    const { askTime, invalidTime } = visit.calendar.sentences
    return asksHour(visit, namesNumber(visit) ? invalidTime(visit.turn.typedText) : askTime())
  })

/** Whoever writes no number has not named a time, but may have asked for one: "Quais horários vocês têm?" */
const namesNumber = ({ turn }: Visit): boolean => /\d/.test(turn.typedText)

/** Takes another day or hour from a customer who was asked for something else. */
export const otherTime: BookingStep = visit => date({ ...visit, booking: { ...visit.booking, etapa: 'data' } })

/** Takes the day and the hour of an appointment, together or one after the other. Each can be named anew at any time. */
async function takes(visit: Visit, asksAgain: () => Promise<Outcome<Booking>>): Promise<Outcome<Booking> | undefined> {
  const { day, hour, isQuestion } = await wishIn(visit)
  if (isQuestion) return undefined
  if (day) return takesDay(visit, day, hour)
  return hour && visit.booking.data ? takesHour(visit, hour) : asksAgain()
}

async function takesDay({ booking, ...visit }: Visit, data: string, hour?: string): Promise<Outcome<Booking>> {
  const { calendar } = visit
  const next: Booking = { ...booking, etapa: stagesOf(booking).day, data }
  const asking: Visit = { ...visit, booking: next }
  const refusal = verificarDisponibilidadeData(data, calendar.openingFor(asking))
  if (refusal) return { next, says: await worded(asking, refusal) }
  return hour ? takesHour(asking, hour) : asksHour(asking, calendar.sentences.askTime())
}

/** Takes the hour, and goes on to the customer's details, or to his yes where an appointment moves. */
async function takesHour({ booking, ...visit }: Visit, hora: string): Promise<Outcome<Booking>> {
  const { calendar, settings, turn } = visit
  const asking: Visit = { ...visit, booking: { ...booking, etapa: stagesOf(booking).hour, hora } }
  const refusal = await slotRefusal(asking)
  if (refusal) return refusal
  const moved = chosenIn(booking)
  if (moved) {
    const question = calendar.sentences.confirmMove(moved, slotIn(asking))
    return { next: { ...asking.booking, etapa: 'remarcar-confirmacao' }, says: await worded(asking, question) }
  }
  if (isInPause(turn.chatId, settings)) {
    return { next: 'end', says: await worded(asking, calendar.sentences.tooEarlyAgain(pauseNamed(settings))) }
  }
  const { next, says } = await nextQuestion(asking)
  return { next, says: `${noted(asking, booking.data, hora)}\n\n${says}` }
}
