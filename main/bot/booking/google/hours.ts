import { weekdays } from '../../../../shared/settings.ts'
import { dayOf, hourOf, momentOf } from '../rules/clock.ts'
import type { Opening } from '../rules/opening.ts'
import type { Slot } from '../types.ts'

/** The hours that an appointment's day has left for it, where one follows the other from the shop's opening on. */
export function hoursLeft({ dataInicio, dataFim }: Slot, taken: Slot[], { hours }: Opening): string[] {
  const day = dayOf(dataInicio)
  const weekday = weekdays[new Date(day).getUTCDay()]!
  // The owner may have closed the day since the customer chose it.
  if (!hours[weekday]) return []
  const { inicio, fim } = hours[weekday]
  const at = (hour: string) => Date.parse(`${day}T${hour}:00-03:00`)
  const length = Date.parse(dataFim) - Date.parse(dataInicio)

  const isLeft = (start: number): boolean =>
    start > Date.now() &&
    taken.every(other => Date.parse(other.dataFim) <= start || start + length <= Date.parse(other.dataInicio))
  const starts = Array.from(
    { length: Math.ceil((at(fim) - at(inicio)) / length) },
    (_, place) => at(inicio) + place * length,
  )
  return starts.filter(isLeft).map(start => hourOf(momentOf(start)))
}
