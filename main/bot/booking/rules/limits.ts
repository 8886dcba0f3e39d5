import { horizons, leadTimes, pauses } from '../../../../shared/limits.ts'
import { HOUR_MS } from '../../../../shared/units.ts'
import { settings } from '../../../state.ts'
import { shownStart } from './clock.ts'

/** Whether a start is still far enough away to be booked. A label that is not known refuses every start. */
export function verificarAntecedencia(inicioISO: string, instanceId: string): boolean {
  const label = settings.get(instanceId)!.TEMPO_MINIMO_ANTECEDENCIA_AGENDAMENTO
  const latest = Date.parse(inicioISO) - (leadTimes.get(label) ?? Infinity)
  logTimes(inicioISO, latest)
  return Date.now() <= latest
}

/** Whether a start is near enough to be booked. A label that is not known refuses every start. */
export function verificarDistanciaMaximaAgendamento(inicioISO: string, instanceId: string): boolean {
  const label = settings.get(instanceId)!.DISTANCIA_MAXIMA_PERMITIDA_AGENDAMENTO
  const latest = Date.now() + (horizons.get(label) ?? -Infinity)
  logTimes(inicioISO, latest)
  return Date.parse(inicioISO) <= latest
}

function logTimes(inicioISO: string, limit: number): void {
  console.log('Agora (São Paulo):', shownStart(new Date().toISOString()))
  console.log('Início do agendamento (São Paulo):', shownStart(inicioISO))
  if (Number.isFinite(limit)) console.log('Limite (São Paulo):', shownStart(new Date(limit).toISOString()))
}

/** How long a customer waits between two bookings, in milliseconds; an hour also where the label names no limit. */
export const pauseLength = (label: string): number => pauses.get(label) ?? HOUR_MS
