/*
 * Decides whether the time that a customer has named can be booked. `slotIn` makes a start and an
 * end of the booking's day and hour, and `slotRefusal` holds them against the break, the limits,
 * the opening hours and at last the calendar. The first obstacle decides the reply and whether he
 * names a new day or only a new hour.
 */
import { horizons } from '../../../../shared/limits.ts'
import type { Outcome } from '../../dialogue/index.ts'
import { spokenLanguage } from '../../util/index.ts'
import type { Visit } from '../calendar.ts'
import { criarDataISO } from '../rules/clock.ts'
import { limitInWords, verificarAntecedencia, verificarDistanciaMaximaAgendamento } from '../rules/limits.ts'
import { verificarDisponibilidadeDataHora, verificarSeEstaNoHorarioDePausa } from '../rules/opening.ts'
import type { Booking, Slot } from '../types.ts'
import { worded } from '../wording.ts'
import { asksHour, lengthOf, refusedBy, stagesOf, tooSoon } from './hours.ts'

/** The time that the customer has named. */
export const slotIn = (visit: Visit): Slot => criarDataISO(visit.booking.data, visit.booking.hora, lengthOf(visit))

/** What the customer hears, and goes on with, where the time that he has named cannot be booked; nothing where it can. */
export async function slotRefusal(visit: Visit): Promise<Outcome<Booking> | undefined> {
  const { booking, calendar, settings, texts } = visit
  const slot = slotIn(visit)
  const opening = calendar.openingFor(visit)
  // Only the stage changes; the day and hour that he named stay in the booking.
  const otherDay: Booking = { ...booking, etapa: stagesOf(booking).day }

  const pause = verificarSeEstaNoHorarioDePausa(slot.dataInicio, opening, texts)
  // The stage stays as the caller has set it: `takesHour` sets the hour's before it calls, so he
  // can name another hour of the same day.
  if (pause) return { next: booking, says: pause }
  const tooFar = await distanceRefusal(visit, slot.dataInicio)
  if (tooFar) return tooFar
  if (!verificarAntecedencia(slot.dataInicio, settings)) return { next: otherDay, says: await tooSoon(visit) }
  const closed = verificarDisponibilidadeDataHora(slot.dataInicio, opening, texts)
  // With the hour given, only colleagues who have that very hour left are named.
  if (closed) return { next: otherDay, says: await refusedBy(visit, closed, booking.hora) }
  // `asksHour` looks up what is left of the day: with 14:00 taken and 15:00 left he chooses an
  // hour, with nothing left another day.
  return (await calendar.isFree(visit, slot)) ? undefined : asksHour(visit, 'taken', booking.hora)
}

/** The same for a start that is further away than the shop books. */
export async function distanceRefusal(visit: Visit, start: string): Promise<Outcome<Booking> | undefined> {
  const { booking, settings, turn } = visit
  // True means near enough. Only the start counts, so `takesDay` can ask with the day's midnight
  // before an hour is known.
  if (verificarDistanciaMaximaAgendamento(start, settings)) return undefined
  const label = settings.DISTANCIA_MAXIMA_PERMITIDA_AGENDAMENTO
  const limit = limitInWords(horizons, label, spokenLanguage(turn.instanceId))
  return { next: { ...booking, etapa: stagesOf(booking).day }, says: await worded(visit, 'tooFar', limit) }
}
