import { settings } from '../../../state.ts'
import { HOUR_MS, MINUTE_MS, shownStart } from './clock.ts'

const DAY_MS = 24 * HOUR_MS

/** Each setting stores the label that the owner chose, in the language that the window had then. */
const lengths = (...rows: [milliseconds: number, ...labels: string[]][]): Map<string, number> =>
  new Map(rows.flatMap(([milliseconds, ...labels]) => labels.map(label => [label, milliseconds] as const)))

const noLimit = ['Não limitar', 'No limitar', 'No Limit']

const leadTimes = lengths(
  [-Infinity, ...noLimit],
  [15 * MINUTE_MS, '15 minutos', '15 minutes'],
  [30 * MINUTE_MS, '30 minutos', '30 minutes'],
  [45 * MINUTE_MS, '45 minutos', '45 minutes'],
  [HOUR_MS, '1 hora', '1 hour'],
  [2 * HOUR_MS, '2 horas', '2 hours'],
  [3 * HOUR_MS, '3 horas', '3 hours'],
  [4 * HOUR_MS, '4 horas', '4 hours'],
  [12 * HOUR_MS, '12 horas', '12 hours'],
  [24 * HOUR_MS, '24 horas', '24 hours'],
)

const horizons = lengths(
  [Infinity, ...noLimit],
  [7 * DAY_MS, '1 semana', '1 week'],
  [14 * DAY_MS, '2 semanas', '2 weeks'],
  [21 * DAY_MS, '3 semanas', '3 weeks'],
  [30 * DAY_MS, '1 mês', '1 mes', '1 month'],
  [60 * DAY_MS, '2 meses', '2 months'],
)

const pauses = lengths(
  [15 * MINUTE_MS, '15 minutos', '15 minutes'],
  [30 * MINUTE_MS, '30 minutos', '30 minutes'],
  [45 * MINUTE_MS, '45 minutos', '45 minutes'],
  [HOUR_MS, '1 hora', '1 hour', ...noLimit],
  [2 * HOUR_MS, '2 horas', '2 hours'],
  [DAY_MS, '1 dia', '1 día', '1 day'],
  [2 * DAY_MS, '2 dias', '2 días', '2 days'],
  [3 * DAY_MS, '3 dias', '3 días', '3 days'],
  [7 * DAY_MS, '1 semana', '1 week'],
)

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
