import type { Outcome } from '../../dialogue/index.ts'
import { dateIn, timeIn } from '../answers.ts'
import type { Visit } from '../calendar.ts'
import { criarDataISO } from '../rules/clock.ts'
import { verificarAntecedencia, verificarDistanciaMaximaAgendamento } from '../rules/limits.ts'
import type { Appointment, Booking, Slot } from '../types.ts'
import { worded } from '../wording.ts'
import { nextQuestion } from './details.ts'
import { isInPause, pauseNamed } from './pause.ts'

/** Takes the day of a new appointment. */
export async function date(visit: Visit): Promise<Outcome<Booking>> {
  const { booking, calendar } = visit
  const day = await dateIn(visit)
  if (!day) return otherTimeOrNoDate(visit)
  const next = { ...booking, data: calendar.asStored(day) }
  const { success, mensagem } = calendar.checksDay(visit, day)
  if (!success) return { next, says: mensagem }
  return { next: { ...next, etapa: 'hora' }, says: await worded(visit, calendar.sentences.askTime()) }
}

/** A refused hour leads back to the day, and the customer may well name another hour of the same one. */
async function otherTimeOrNoDate(visit: Visit): Promise<Outcome<Booking>> {
  const { booking, calendar, turn } = visit
  const hora = booking.hora && (await timeIn(visit))
  if (hora) return takes(visit, hora)
  return { next: booking, says: await worded(visit, calendar.sentences.invalidDate(turn.typedText)) }
}

/** Takes the hour of a new appointment, and goes on to the customer's details. */
export async function time(visit: Visit): Promise<Outcome<Booking>> {
  const { booking, calendar, turn } = visit
  const hora = await timeIn(visit)
  if (hora) return takes(visit, hora)
  return { next: booking, says: await worded(visit, calendar.sentences.invalidTime(turn.typedText)) }
}

async function takes({ booking, ...visit }: Visit, hora: string): Promise<Outcome<Booking>> {
  const { calendar, instance, turn } = visit
  const asking: Visit = { ...visit, booking: { ...booking, etapa: 'hora', hora } }
  const refusal = await slotRefusal(asking, slotAt(asking, booking.data, hora))
  if (refusal) return refusal
  if (!isInPause(turn.chatId, instance)) return nextQuestion(asking)
  return { next: 'end', says: await worded(asking, calendar.sentences.tooEarlyAgain(pauseNamed(instance))) }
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
  if (!hours.success) return { next: otherDay, says: hours.mensagem }
  const offered = await calendar.isFree(visit, slot, moved)
  return offered === true
    ? undefined
    : { next: booking, says: await worded(visit, sentences.taken(slot.time, offered)) }
}
