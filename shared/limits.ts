import { DAY_MS, HOUR_MS, MINUTE_MS } from './units.ts'

// A choice from these lists is stored as its owner read it, in the language of the window. Each table leads from the
// texts of one list to their milliseconds.

const lengths = (...rows: [milliseconds: number, ...labels: string[]][]): Map<string, number> =>
  new Map(rows.flatMap(([milliseconds, ...labels]) => labels.map(label => [label, milliseconds] as const)))

const noLimit = ['Não limitar', 'No limitar', 'No Limit']

export const leadTimes = lengths(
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

export const horizons = lengths(
  [Infinity, ...noLimit],
  [7 * DAY_MS, '1 semana', '1 week'],
  [14 * DAY_MS, '2 semanas', '2 weeks'],
  [21 * DAY_MS, '3 semanas', '3 weeks'],
  [30 * DAY_MS, '1 mês', '1 mes', '1 month'],
  [60 * DAY_MS, '2 meses', '2 months'],
)

export const pauses = lengths(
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

/** Whether a customer who has just booked may book again at once. */
export const forbidsAnother = (label: string): boolean =>
  ['Não permitir', 'No permitir', 'Do not allow'].includes(label)
