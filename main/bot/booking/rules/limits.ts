import { horizons, leadTimes, pauses } from '../../../../shared/limits.ts'
import type { InstanceSettings } from '../../../../shared/settings.ts'
import { HOUR_MS } from '../../../../shared/units.ts'
import { momentOf } from './clock.ts'
import { shown, spanInWords } from './dates.ts'

/** The latest moment at which a start can be booked. A label that is not known refuses every start. */
const latestFor = (start: string, { TEMPO_MINIMO_ANTECEDENCIA_AGENDAMENTO: label }: InstanceSettings): number =>
  Date.parse(start) - (leadTimes.get(label) ?? Infinity)

/** The latest start that can be booked now. A label that is not known refuses every start. */
const latestStart = ({ DISTANCIA_MAXIMA_PERMITIDA_AGENDAMENTO: label }: InstanceSettings): number =>
  Date.now() + (horizons.get(label) ?? -Infinity)

/** Both limits allow a start. */
export const isInTime = (start: string, settings: InstanceSettings): boolean =>
  Date.now() <= latestFor(start, settings) && Date.parse(start) <= latestStart(settings)

export function verificarAntecedencia(start: string, settings: InstanceSettings): boolean {
  const latest = latestFor(start, settings)
  logTimes(start, latest)
  return Date.now() <= latest
}

export function verificarDistanciaMaximaAgendamento(start: string, settings: InstanceSettings): boolean {
  const latest = latestStart(settings)
  logTimes(start, latest)
  return Date.parse(start) <= latest
}

function logTimes(start: string, limit: number): void {
  console.log('Agora (São Paulo):', shown(momentOf(Date.now())))
  console.log('Início do agendamento (São Paulo):', shown(start))
  if (Number.isFinite(limit)) console.log('Limite (São Paulo):', shown(momentOf(limit)))
}

/** A limit as customers read it: its label is in the language that the window had when the owner chose it. */
export function limitInWords(limits: Map<string, number>, label: string, language: string): string {
  const milliseconds = limits.get(label)
  return milliseconds ? spanInWords(milliseconds, language) : label
}

/** The pause between a customer's bookings, in milliseconds: an hour where the label names no other. */
export const pauseLength = (label: string): number => pauses.get(label) ?? HOUR_MS
