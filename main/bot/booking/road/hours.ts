import { MINUTE_MS } from '../../../../shared/units.ts'
import type { Outcome } from '../../dialogue/index.ts'
import type { Visit } from '../calendar.ts'
import type { Line } from '../prompts.ts'
import { criarDataISO } from '../rules/clock.ts'
import { isInTime } from '../rules/limits.ts'
import { hoursShown } from '../rules/opening.ts'
import type { Appointment, Booking, Etapa } from '../types.ts'
import { noted, worded } from '../wording.ts'

/** The appointment that the customer wants to move or to cancel. */
export const chosenIn = ({ agendamentosGeral, escolhasUsuarios = 0 }: Booking): Appointment | undefined =>
  agendamentosGeral[escolhasUsuarios - 1]

/**
 * How long the appointment takes: "01:30", or "00:90". One that moves takes as long as before, such as the three hours that a
 * hairdresser has entered.
 */
export function lengthOf({ booking, settings }: Visit): string {
  const { start = '', end = '' } = chosenIn(booking) ?? {}
  const minutes = (Date.parse(end) - Date.parse(start)) / MINUTE_MS
  return minutes > 0 ? `00:${minutes}` : settings.DURACAO_AGENDAMENTO
}

/** Where a customer names the day and the hour, for a new appointment or for one that moves. */
export const stagesOf = ({ escolhasUsuarios }: Booking): { day: Etapa; hour: Etapa } =>
  escolhasUsuarios ? { day: 'remarcar-data', hour: 'remarcar-hora' } : { day: 'data', hour: 'hora' }

/** Has the customer choose an hour of his day, and says which there are; where none is left, another day. */
export async function asksHour(visit: Visit, ...question: Line): Promise<Outcome<Booking>> {
  const { booking, calendar, settings, texts } = visit
  const { day, hour } = stagesOf(booking)
  const free = await calendar.hoursLeft(visit)
  const left = free?.filter(hora => isInTime(criarDataISO(booking.data, hora, '').dataInicio, settings))
  // Only the person whom the customer has chosen may be booked up.
  if (left?.length === 0) {
    return { next: { ...booking, etapa: day }, says: `${noted(visit)}\n\n${await worded(visit, 'full')}`.trim() }
  }
  const hours = left ? texts.freeHours(left.join(', ')) : hoursShown(booking.data, calendar.openingFor(visit), texts)
  const says = await worded(visit, ...question)
  return { next: { ...booking, etapa: hour }, says: `${noted(visit, booking.data)}\n${hours}\n\n${says}` }
}
