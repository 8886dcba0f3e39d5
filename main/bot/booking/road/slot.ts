import type { Outcome } from '../../dialogue/index.ts'
import { readWish, wishIn } from '../answers.ts'
import type { BookingStep, Sentence, Sentences, Visit } from '../calendar.ts'
import { criarDataISO } from '../rules/clock.ts'
import { transformarDataEmYMD } from '../rules/dates.ts'
import { verificarAntecedencia, verificarDistanciaMaximaAgendamento } from '../rules/limits.ts'
import type { Appointment, Booking, Slot } from '../types.ts'
import { noted, worded } from '../wording.ts'
import { nextQuestion } from './details.ts'
import { isInPause, pauseNamed } from './pause.ts'

/** Asks for the day of a new appointment, unless the customer's first message has named it: "um corte para quinta". */
export async function asksDay(visit: Visit, question: Sentence): Promise<Outcome<Booking>> {
  const next: Booking = { ...visit.booking, etapa: 'data' }
  const named = readWish(visit, next.pedido, 'O cliente pediu um agendamento com esta mensagem')
  const [{ date, time }, says] = await Promise.all([named, worded(visit, question)])
  return date ? takesDay({ ...visit, booking: next }, date, time) : { next, says }
}

export const date: BookingStep = visit => takes(visit, visit.calendar.sentences.invalidDate)

export const time: BookingStep = visit => takes(visit, visit.calendar.sentences.invalidTime)

/** Takes another day or hour from a customer who was asked for something else. */
export const otherTime: BookingStep = visit => date({ ...visit, booking: { ...visit.booking, etapa: 'data' } })

/** Takes the day and the hour of a new appointment, together or one after the other. Each can be named anew at any time. */
async function takes(visit: Visit, refusal: Sentences['invalidDate']): Promise<Outcome<Booking> | undefined> {
  const { booking, turn } = visit
  const { date, time, isQuestion } = await wishIn(visit)
  if (isQuestion) return undefined
  if (date) return takesDay(visit, date, time)
  if (time && booking.data) return takesHour(visit, time)
  return { next: booking, says: await worded(visit, refusal(turn.typedText)) }
}

async function takesDay({ booking, ...visit }: Visit, date: string, time?: string): Promise<Outcome<Booking>> {
  const { calendar } = visit
  const next: Booking = { ...booking, etapa: 'data', data: calendar.asStored(date) }
  const asking: Visit = { ...visit, booking: next }
  const { success, mensagem } = calendar.checksDay(asking, date)
  if (!success) return { next, says: await worded(asking, mensagem!) }
  if (time) return takesHour(asking, time)
  const question = await worded(asking, calendar.sentences.askTime())
  return { next: { ...next, etapa: 'hora' }, says: `${noted(asking, transformarDataEmYMD(date)!)}\n\n${question}` }
}

/** Takes the hour, and goes on to the customer's details. */
async function takesHour({ booking, ...visit }: Visit, hora: string): Promise<Outcome<Booking>> {
  const { calendar, instance, turn } = visit
  const asking: Visit = { ...visit, booking: { ...booking, etapa: 'hora', hora } }
  const slot = slotAt(asking, booking.data, hora)
  const refusal = await slotRefusal(asking, slot)
  if (refusal) return refusal
  if (isInPause(turn.chatId, instance)) {
    return { next: 'end', says: await worded(asking, calendar.sentences.tooEarlyAgain(pauseNamed(instance))) }
  }
  const { next, says } = await nextQuestion(asking)
  return { next, says: `${noted(asking, slot.date, hora)}\n\n${says}` }
}

/** The time of an appointment that begins then; the date is "DD/MM/YYYY" or "YYYY-MM-DD". */
export function slotAt({ turn }: Visit, date: string, time: string): Slot {
  const slot = criarDataISO(date, time, turn.instanceId)
  return { ...slot, date: slot.dataInicio.slice(0, 10), time }
}

/**
 * What the customer hears, and goes on with, where a time cannot be booked; nothing where it can. `moved` is the
 * appointment that is to get this time.
 */
export async function slotRefusal(
  visit: Visit,
  slot: Slot,
  moved?: Appointment,
): Promise<Outcome<Booking> | undefined> {
  const { booking, calendar, instance, turn } = visit
  const { sentences } = calendar
  const { dataInicio } = slot
  const otherDay: Booking = { ...booking, etapa: moved ? 'remarcar-data' : 'data' }

  const pause = calendar.checksBreak(visit, slot)
  if (!pause.success) return { next: booking, says: await worded(visit, sentences.inBreak(pause.mensagem ?? '')) }
  if (!verificarDistanciaMaximaAgendamento(dataInicio, turn.instanceId)) {
    const limit = instance.DISTANCIA_MAXIMA_PERMITIDA_AGENDAMENTO
    return { next: otherDay, says: await worded(visit, sentences.tooFar(limit)) }
  }
  if (!verificarAntecedencia(dataInicio, turn.instanceId)) {
    const limit = instance.TEMPO_MINIMO_ANTECEDENCIA_AGENDAMENTO
    return { next: otherDay, says: await worded(visit, sentences.tooSoon(limit)) }
  }
  const hours = calendar.checksHours(visit, slot, moved)
  if (!hours.success) return { next: otherDay, says: await worded(visit, hours.mensagem!) }
  const offered = await calendar.isFree(visit, slot, moved)
  return offered === true
    ? undefined
    : { next: booking, says: await worded(visit, sentences.taken(slot.time, offered)) }
}
