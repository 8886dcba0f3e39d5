import type { RatingRecord } from '../../../shared/ratings.ts'
import { DAY_MS } from '../../../shared/units.ts'

/** A longer range is a year that somebody is still typing. */
const MOST_DAYS = 3660
const MOST_REASONS = 6

const date = new Intl.DateTimeFormat('pt-BR', { dateStyle: 'short', timeZone: 'UTC' })

export type Ratings = readonly RatingRecord[]

const share = (count: number, total: number, digits: number): number =>
  total && Math.round((count / total) * 100 * 10 ** digits) / 10 ** digits

/** How the ratings spread over the grades, the best one first; shares are in percent. */
export function summaryOf(ratings: Ratings) {
  const total = ratings.length
  const notas = [5, 4, 3, 2, 1].map(nota => {
    const quantidade = ratings.filter(rating => rating.nota === nota).length
    return { nota, quantidade, percentual: share(quantidade, total, 0) }
  })
  const positivas = notas[0]!.quantidade + notas[1]!.quantidade
  return { total, notas, positivas, mediaPositiva: share(positivas, total, 0) }
}

interface DailyRatingCount {
  /** "DD/MM/YYYY", as the ratings have it. */
  data: string
  notas1a3: number
  notas4a5: number
}

/**
 * The ratings of each day between two dates ("YYYY-MM-DD"). Where the second date is the earlier one, the series runs
 * forward from the first for as many days as the two are apart.
 */
export function historyOf(ratings: Ratings, from: string, to: string): DailyRatingCount[] {
  const apart = (Date.parse(to) - Date.parse(from)) / DAY_MS
  const length = apart < 0 ? -apart : apart + 1
  if (!(length <= MOST_DAYS)) return []
  const days = Array.from({ length }, (_, day) => ({
    data: date.format(Date.parse(from) + day * DAY_MS),
    notas1a3: 0,
    notas4a5: 0,
  }))
  const byDate = new Map(days.map(day => [day.data, day]))
  for (const { data, nota } of ratings) {
    const day = byDate.get(data)
    if (day) day[nota <= 3 ? 'notas1a3' : 'notas4a5']++
  }
  return days
}

/** The first and the last day with a rating ("YYYY-MM-DD"); empty without any. */
export function daysOf(ratings: Ratings): { first: string; last: string } {
  const days = ratings.map(({ data }) => data.split('/').reverse().join('-')).sort()
  return { first: days[0] ?? '', last: days.at(-1) ?? '' }
}

interface ReasonShare {
  motivo: string
  quantidade: number
  /** Of all ratings, with or without a reason. */
  percentual: number
}

/** The customers' most frequent reasons, or the chosen one, and the names of all of them. */
export function reasonsOf(ratings: Ratings, chosen?: string): { names: string[]; shown: ReasonShare[] } {
  const withReason = ratings.filter(({ motivo }) => motivo)
  // An object lists texts that are whole numbers first, which decides among reasons that are equally frequent.
  const groups = Object.entries(Object.groupBy(withReason, ({ motivo }) => motivo!))
  const reasons = groups.map(([motivo, group]) => ({
    motivo,
    quantidade: group!.length,
    percentual: share(group!.length, ratings.length, 1),
  }))
  const only = reasons.filter(({ motivo }) => motivo === chosen)
  const shown = (only.length > 0 ? only : reasons).sort((a, b) => b.quantidade - a.quantidade).slice(0, MOST_REASONS)
  return { names: groups.map(([motivo]) => motivo).sort(), shown }
}
