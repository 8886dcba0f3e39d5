import { horizons, leadTimes } from '../../../../shared/limits.ts'
import { MINUTE_MS } from '../../../../shared/units.ts'
import type { Outcome } from '../../dialogue/index.ts'
import { spokenLanguage } from '../../util/index.ts'
import { criarDataISO } from '../rules/clock.ts'
import { isInTime, limitInWords, verificarAntecedencia, verificarDistanciaMaximaAgendamento } from '../rules/limits.ts'
import { verificarDisponibilidadeDataHora, verificarSeEstaNoHorarioDePausa } from '../rules/opening.ts'
import type { Booking, Slot } from '../types.ts'
import { chosenIn, type Visit } from '../visit.ts'
import { exampleDay } from '../wording.ts'

/** Has the customer name a day or an hour, for a new appointment or for one that moves. */
export function asksFor(part: 'data' | 'hora', booking: Booking, says: string): Outcome<Booking> {
  return { next: { ...booking, etapa: chosenIn(booking) ? `remarcar-${part}` : part }, says }
}

/** The time that the customer has named. An appointment that moves takes as long as before. */
export function slotIn({ booking, settings }: Visit): Slot {
  const { start = '', end = '' } = chosenIn(booking) ?? {}
  const minutes = (Date.parse(end) - Date.parse(start)) / MINUTE_MS
  return criarDataISO(booking.data, booking.hora, minutes > 0 ? `00:${minutes}` : settings.DURACAO_AGENDAMENTO)
}

/** Leads on from a time that cannot be booked, for the first reason that there is; gives nothing where it can. */
export async function refusalOf(visit: Visit): Promise<Outcome<Booking> | undefined> {
  const { booking, calendar, settings, texts, turn } = visit
  const slot = slotIn(visit)
  const start = slot.dataInicio
  const opening = calendar.openingFor(visit)
  const inWords = (limits: Map<string, number>, label: string) =>
    limitInWords(limits, label, spokenLanguage(turn.instanceId))

  const pause = verificarSeEstaNoHorarioDePausa(start, opening, texts)
  if (pause) return asksFor('hora', booking, pause)
  if (!verificarDistanciaMaximaAgendamento(start, settings)) {
    const limit = inWords(horizons, settings.DISTANCIA_MAXIMA_PERMITIDA_AGENDAMENTO)
    return asksFor('data', booking, texts.tooFar(limit, exampleDay(visit)))
  }
  if (!verificarAntecedencia(start, settings)) {
    const limit = inWords(leadTimes, settings.TEMPO_MINIMO_ANTECEDENCIA_AGENDAMENTO)
    return asksFor('data', booking, texts.tooSoon(limit, exampleDay(visit)))
  }
  const closed = verificarDisponibilidadeDataHora(start, opening, texts)
  if (closed) return asksFor('data', booking, closed)
  const free = await calendar.isFree(visit, slot)
  return free === true ? undefined : asksForOtherHour(visit, free)
}

/** Says that the hour is taken, and which ones the day has left. */
function asksForOtherHour(visit: Visit, left: string[]): Outcome<Booking> {
  const { booking, texts } = visit
  const hours = left.filter(hour => isAllowed(visit, criarDataISO(booking.data, hour, '').dataInicio))
  return asksFor('hora', booking, texts.taken(booking.hora, hours.join(', ')))
}

/** The shop's own rules may refuse a start that its calendar has free. */
function isAllowed(visit: Visit, start: string): boolean {
  const { calendar, settings, texts } = visit
  const opening = calendar.openingFor(visit)
  const isRefused =
    verificarSeEstaNoHorarioDePausa(start, opening, texts) ?? verificarDisponibilidadeDataHora(start, opening, texts)
  return !isRefused && isInTime(start, settings)
}

/** Somebody else has got the hour since it was found free. */
export async function losesHour(visit: Visit): Promise<Outcome<Booking>> {
  const free = await visit.calendar.isFree(visit, slotIn(visit))
  return asksForOtherHour(visit, free === true ? [] : free)
}
