import type { Outcome } from '../../dialogue/index.ts'
import { readWish, wishIn } from '../answers.ts'
import type { BookingStep, Sentence, Sentences, Visit } from '../calendar.ts'
import { criarDataISO } from '../rules/clock.ts'
import { verificarAntecedencia, verificarDistanciaMaximaAgendamento } from '../rules/limits.ts'
import {
  verificarDisponibilidadeData,
  verificarDisponibilidadeDataHora,
  verificarSeEstaNoHorarioDePausa,
} from '../rules/opening.ts'
import type { Appointment, Booking, Slot } from '../types.ts'
import { noted, worded } from '../wording.ts'
import { nextQuestion } from './details.ts'
import { isInPause, pauseNamed } from './pause.ts'

/** Asks for the day of a new appointment, unless the customer's first message has named it: "um corte para quinta". */
export async function asksDay(visit: Visit, question: Sentence): Promise<Outcome<Booking>> {
  const next: Booking = { ...visit.booking, etapa: 'data' }
  const named = readWish(visit, next.pedido, 'O cliente pediu um agendamento com esta mensagem')
  const [{ day, hour }, says] = await Promise.all([named, worded(visit, question)])
  return day ? takesDay({ ...visit, booking: next }, day, hour) : { next, says }
}

export const date: BookingStep = visit => takes(visit, visit.calendar.sentences.invalidDate)

export const time: BookingStep = visit => takes(visit, visit.calendar.sentences.invalidTime)

/** Takes another day or hour from a customer who was asked for something else. */
export const otherTime: BookingStep = visit => date({ ...visit, booking: { ...visit.booking, etapa: 'data' } })

/** Takes the day and the hour of a new appointment, together or one after the other. Each can be named anew at any time. */
async function takes(visit: Visit, refusal: Sentences['invalidDate']): Promise<Outcome<Booking> | undefined> {
  const { booking, turn } = visit
  const { day, hour, isQuestion } = await wishIn(visit)
  if (isQuestion) return undefined
  if (day) return takesDay(visit, day, hour)
  if (hour && booking.data) return takesHour(visit, hour)
  return { next: booking, says: await worded(visit, refusal(turn.typedText)) }
}

async function takesDay({ booking, ...visit }: Visit, data: string, hour?: string): Promise<Outcome<Booking>> {
  const { calendar } = visit
  const next: Booking = { ...booking, etapa: 'data', data }
  const asking: Visit = { ...visit, booking: next }
  const refusal = verificarDisponibilidadeData(data, calendar.openingFor(asking))
  if (refusal) return { next, says: await worded(asking, refusal) }
  if (hour) return takesHour(asking, hour)
  const question = await worded(asking, calendar.sentences.askTime())
  return { next: { ...next, etapa: 'hora' }, says: `${noted(asking, data)}\n\n${question}` }
}

/** Takes the hour, and goes on to the customer's details. */
async function takesHour({ booking, ...visit }: Visit, hora: string): Promise<Outcome<Booking>> {
  const { calendar, instance, turn } = visit
  const asking: Visit = { ...visit, booking: { ...booking, etapa: 'hora', hora } }
  const refusal = await slotRefusal(asking)
  if (refusal) return refusal
  if (isInPause(turn.chatId, instance)) {
    return { next: 'end', says: await worded(asking, calendar.sentences.tooEarlyAgain(pauseNamed(instance))) }
  }
  const { next, says } = await nextQuestion(asking)
  return { next, says: `${noted(asking, booking.data, hora)}\n\n${says}` }
}

/** The time that the customer has named. */
export const slotIn = ({ booking: { data, hora }, instance }: Visit): Slot =>
  criarDataISO(data, hora, instance.DURACAO_AGENDAMENTO)

/**
 * What the customer hears, and goes on with, where a time cannot be booked; nothing where it can. `moved` is the
 * appointment that is to get this time.
 */
export async function slotRefusal(visit: Visit, moved?: Appointment): Promise<Outcome<Booking> | undefined> {
  const { booking, calendar, instance } = visit
  const { sentences } = calendar
  const slot = slotIn(visit)
  const { dataInicio } = slot
  const opening = calendar.openingFor(visit, moved)
  const otherDay: Booking = { ...booking, etapa: moved ? 'remarcar-data' : 'data' }

  const pause = verificarSeEstaNoHorarioDePausa(dataInicio, opening)
  if (pause) return { next: booking, says: await worded(visit, sentences.inBreak(pause)) }
  if (!verificarDistanciaMaximaAgendamento(dataInicio, instance)) {
    const limit = instance.DISTANCIA_MAXIMA_PERMITIDA_AGENDAMENTO
    return { next: otherDay, says: await worded(visit, sentences.tooFar(limit)) }
  }
  if (!verificarAntecedencia(dataInicio, instance)) {
    const limit = instance.TEMPO_MINIMO_ANTECEDENCIA_AGENDAMENTO
    return { next: otherDay, says: await worded(visit, sentences.tooSoon(limit)) }
  }
  const closed = verificarDisponibilidadeDataHora(dataInicio, opening)
  if (closed) return { next: otherDay, says: await worded(visit, closed) }
  const offered = await calendar.isFree(visit, slot, moved)
  return offered === true
    ? undefined
    : { next: booking, says: await worded(visit, sentences.taken(booking.hora, offered)) }
}
