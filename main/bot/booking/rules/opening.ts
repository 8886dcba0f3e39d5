import { type Weekday, type WeekdayHours, weekdays } from '../../../../shared/settings.ts'
import { DAY_MS } from '../../../../shared/units.ts'
import type { Texts } from '../texts/index.ts'
import { dayOf, hourOf, momentOf, saoPauloToday } from './clock.ts'

// Each rule tells customers why a day or an hour cannot be booked, or gives nothing. Only the start counts:
// an appointment may run into a break or past the end of the day.

/** The hours in which customers can come: the owner's own, or those that Tavrel names for a member of staff. */
export interface Opening {
  /** Of the days on which the shop is open. */
  hours: Partial<Record<Weekday, WeekdayHours>>
  breaks: Partial<Record<Weekday, WeekdayHours>>
  holidays: string[]
}

/** Of a day or a moment. */
const weekdayOf = (moment: string): Weekday => weekdays[new Date(dayOf(moment)).getUTCDay()]!

/** The next day from tomorrow on which the shop is open; tomorrow where there is none. */
export function nextOpenDay({ hours, holidays }: Opening): string {
  const days = Array.from({ length: 14 }, (_, ahead) => dayOf(momentOf(Date.now() + (ahead + 1) * DAY_MS)))
  return days.find(day => hours[weekdayOf(day)] && !holidays.includes(day)) ?? days[0]!
}

export function verificarDisponibilidadeData(
  day: string,
  { hours, holidays }: Opening,
  texts: Texts,
): string | undefined {
  if (day < saoPauloToday()) return texts.pastDate
  if (holidays.includes(day)) return texts.holiday
  const weekday = weekdayOf(day)
  if (hours[weekday]) return undefined
  const numbered = weekdays.map((other, position) => [position + 1, other] as [number, Weekday])
  return texts.closedOn(
    weekday,
    numbered.filter(([, other]) => hours[other]),
  )
}

export function verificarDisponibilidadeDataHora(start: string, opening: Opening, texts: Texts): string | undefined {
  if (Date.parse(start) < Date.now()) return texts.pastTime
  const closed = verificarDisponibilidadeData(dayOf(start), opening, texts)
  if (closed) return closed
  const hours = opening.hours[weekdayOf(start)]!
  return isWithin(start, hours) ? undefined : texts.outsideHours(hours)
}

export function verificarSeEstaNoHorarioDePausa(start: string, { breaks }: Opening, texts: Texts): string | undefined {
  const pause = breaks[weekdayOf(start)]
  // Its end is no part of it.
  return pause && isWithin(start, pause) && hourOf(start) !== pause.fim ? texts.inBreak(pause) : undefined
}

const isWithin = (moment: string, { inicio, fim }: WeekdayHours): boolean =>
  inicio <= hourOf(moment) && hourOf(moment) <= fim
