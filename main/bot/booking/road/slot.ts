import type { Answer, Expected, Outcome } from '../../dialogue/index.ts'
import { spokenLanguage, writtenEarlier } from '../../util/index.ts'
import { mayNameTime } from '../../words/index.ts'
import { timesKnown, wishFrom } from '../answers.ts'
import type { BookingQuestion, Visit } from '../calendar.ts'
import type { Line } from '../prompts.ts'
import { criarDataISO } from '../rules/clock.ts'
import { dayNamed, timeTyped, USUALLY_OPENS } from '../rules/dates.ts'
import { verificarDisponibilidadeData, weekShown } from '../rules/opening.ts'
import type { Appointment, Booking } from '../types.ts'
import { noted, notedTime, titled, worded } from '../wording.ts'
import { nextQuestion } from './details.ts'
import { asksHour, chosenIn, refusedBy, stagesOf } from './hours.ts'
import { leaves } from './leaving.ts'
import { isInPause, pauseInWords } from './pause.ts'
import { distanceRefusal, slotIn, slotRefusal } from './refusal.ts'

/** Asks for a day, unless the customer has named it already: "quero um corte na quinta". */
export async function asksDay(visit: Visit, ...question: Line): Promise<Outcome<Booking>> {
  const { booking } = visit
  const { pedido, pedidoEm } = booking
  const wanted = mayNameTime(pedido) ? [writtenEarlier(pedidoEm), pedido].filter(Boolean).join('\n') : undefined
  return {
    next: { ...booking, etapa: stagesOf(booking).day, quando: undefined },
    says: `${noted(visit)}\n\n${await worded(visit, ...question)}`.trim(),
    rest: booking.quando ?? wanted,
  }
}

const isAboutHour = ({ etapa }: Booking): boolean => etapa.endsWith('hora')

const questions = {
  day: 'em que dia ele quer vir',
  hour: 'a que horas ele quer vir (se tanto faz, no primeiro horário livre)',
}

const expects: Expected<Booking> = {
  tells: booking =>
    `${isAboutHour(booking) ? questions.hour : questions.day}. ${timesKnown(booking)}; de 1 a ${(booking.abre ?? USUALLY_OPENS) - 1} horas é à tarde ou à noite, se ele não diz outra coisa`,
  plain: (words, booking, { instanceId }) =>
    timeTyped(words, isAboutHour(booking), {
      isEnglish: spokenLanguage(instanceId) === 'en',
      opens: booking.abre,
    }) ?? (isAboutHour(booking) ? undefined : dayNamed(words)),
  mayOffer: true,
  form: 'a data no formato DD/MM/AAAA, o horário no formato HH:mm ou os dois, conforme o que ele diz',
  or: { VAGAS: 'ele pergunta que dias ou que horários há, ou só diz mais ou menos quando (de tarde, semana que vem)' },
}

/** Takes the day of an appointment, and the hour if it comes with it. */
export const date: BookingQuestion = {
  expects,
  async takes({ booking: earlier, ...rest }, answer) {
    const booking = { ...earlier, temOutros: answer.hasMore || earlier.temOutros }
    const visit = { ...rest, booking }
    const { calendar, texts } = visit
    const { asked = '' } = booking
    if (answer.is === 'no') return leaves(visit)
    if (answer.is === 'other') {
      const week = weekShown(calendar.openingFor(visit), texts)
      return { next: booking, says: `${week}\n\n${asked}`, isRemark: true }
    }
    const { day, hour } = wishFrom(answer.value)
    if (day) return takesDay(visit, day, hour ?? booking.quando)
    if (hour && booking.data) return takesHour(visit, hour)
    if (hour) {
      return { next: { ...booking, quando: hour }, says: `${notedTime(hour)}\n\n${asked}`, isRemark: true }
    }
    return { next: booking, says: await noDay(visit), isRemark: true }
  },
  again: noDay,
}

async function noDay(visit: Visit): Promise<string> {
  const { calendar, texts, turn } = visit
  const refusal = await worded(visit, 'invalidDate')
  // Whoever writes no number has not named a day, but may have asked for one: "Quais horários vocês têm?"
  if (/\d/.test(turn.typedText)) return refusal
  return `${weekShown(calendar.openingFor(visit), texts)}\n\n${refusal}`
}

/** Takes the hour of an appointment, or another day. */
export const time: BookingQuestion = {
  expects,
  async takes(visit, answer) {
    const { booking } = visit
    if (answer.is === 'no') return asksOtherTime(visit)
    if (answer.is === 'other') return asksHour(visit, 'askTime')
    const { day, hour } = wishFrom(answer.value)
    if (day) return takesDay(visit, day, hour)
    return hour ? takesHour(visit, hour) : { next: booking, says: await noHour(visit), isRemark: true }
  },
  again: noHour,
}

async function noHour(visit: Visit): Promise<string> {
  const { says = '' } = await asksHour(visit, 'invalidTime')
  return says
}

/** What customers may want where they are asked for something else, by the word that the model gives for it. */
export const changes = {
  MUDAR:
    'ele quer outro dia ou outro horário para esse agendamento (depois da palavra, a data DD/MM/AAAA e o horário HH:mm, se ele os diz)',
}

/** Takes another day or hour from such a customer. */
export async function otherTime(visit: Visit, { rest = '' }: Answer): Promise<Outcome<Booking>> {
  const { day, hour } = wishFrom(rest)
  if (day) return takesDay(visit, day, hour ?? visit.booking.hora)
  return hour ? takesHour(visit, hour) : asksOtherTime(visit)
}

const asksOtherTime = async (
  visit: Visit,
  question: 'otherDay' | 'sameTime' = 'otherDay',
): Promise<Outcome<Booking>> => ({
  next: { ...visit.booking, etapa: stagesOf(visit.booking).day },
  says: await worded(visit, question),
})

export async function takesDay({ booking, ...visit }: Visit, data: string, hour?: string): Promise<Outcome<Booking>> {
  const { calendar, texts } = visit
  const next: Booking = { ...booking, etapa: stagesOf(booking).day, data, quando: undefined }
  const asking: Visit = { ...visit, booking: next }
  const refusal = verificarDisponibilidadeData(data, calendar.openingFor(asking), texts)
  if (refusal) return { next, says: await refusedBy(asking, refusal) }
  if (hour) return takesHour(asking, hour)
  // Nobody chooses an hour of a day that is too far away.
  const begins = criarDataISO(data, '00:00', '24:00').dataInicio
  return (await distanceRefusal(asking, begins)) ?? asksHour(asking, 'askTime')
}

/** Takes the hour, and goes on to the customer's details, or to his yes where an appointment moves. */
async function takesHour({ booking, ...visit }: Visit, hora: string): Promise<Outcome<Booking>> {
  const { settings, turn } = visit
  const asking: Visit = { ...visit, booking: { ...booking, etapa: stagesOf(booking).hour, hora } }
  const refusal = await slotRefusal(asking)
  if (refusal) return refusal
  const moved = chosenIn(booking)
  // "Não consigo ir na quinta às 15h" names the appointment, and no other time for it.
  const isSame = moved?.start && Date.parse(moved.start) === Date.parse(slotIn(asking).dataInicio)
  if (isSame) return asksOtherTime(asking, 'sameTime')
  if (moved) {
    return { next: { ...asking.booking, etapa: 'remarcar-confirmacao' }, says: await asksToMove(asking, moved) }
  }
  if (isInPause(turn.chatId, settings)) {
    return { next: 'end', says: await worded(asking, 'tooEarlyAgain', pauseInWords(asking)) }
  }
  return nextQuestion(asking, noted(asking, booking.data, hora))
}

/** Has the customer confirm that an appointment moves to the time that he has named. */
export const asksToMove = (visit: Visit, { title }: Appointment): Promise<string> =>
  worded(visit, 'confirmMove', titled(visit, { title, start: slotIn(visit).dataInicio }))
