import { type Weekday, type WeekdayHours, weekdays } from '../../../../shared/settings.ts'
import type { Texts } from '../texts/index.ts'
import type { Slot } from '../types.ts'
import { criarDataISO, dayOf, hourOf, saoPauloToday } from './clock.ts'
import { USUALLY_OPENS } from './dates.ts'

// Why a day or an hour cannot be booked, as customers read it; nothing where it can. Only the start counts: an appointment
// may run into a break or past the end of the day.

/** When customers can come: as the owner has set it, or as Tavrel says of a member of staff. */
export interface Opening {
  /** The name of that one, and when anybody of the shop can be booked. */
  whose?: string
  shop?: Partial<Record<Weekday, WeekdayHours>>
  /** Of the days on which the shop is open. */
  hours: Partial<Record<Weekday, WeekdayHours>>
  breaks: Partial<Record<Weekday, WeekdayHours>>
  holidays: string[]
}

/**
 * The first hour that customers may mean as one of the morning. A gym has classes at 6; to a restaurant, "às 8" is the evening.
 * Days that begin before 4 tell nothing: the shop is open all night.
 */
export function opensAt(openings: Opening[]): number {
  const days = openings.flatMap(({ hours }) => Object.values(hours)).filter(({ inicio }) => inicio >= '04:00')
  const starts = days.map(({ inicio }) => Number.parseInt(inicio, 10))
  // Nobody means the hour at which the shop closes.
  const evenings = days.map(({ fim }) => Number.parseInt(fim, 10) - (fim.endsWith(':00') ? 12 : 11))
  return Math.min(Math.max(USUALLY_OPENS, ...evenings), ...starts)
}

/** Of a day or a moment. */
const weekdayOf = (moment: string): Weekday => weekdays[new Date(dayOf(moment)).getUTCDay()]!

export function verificarDisponibilidadeData(
  day: string,
  { whose, shop, hours, holidays }: Opening,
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
    shop?.[weekday] && whose,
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
  const pause = breakAt(start, breaks)
  return pause && texts.inBreak(pause)
}

/** "Quais horários vocês têm?" */
export const weekShown = ({ hours }: Opening, texts: Texts): string =>
  texts.week(weekdays.flatMap(day => (hours[day] ? [[day, hours[day]]] : [])))

/** The same for a day that is open. */
export const hoursShown = (day: string, { hours, breaks }: Opening, texts: Texts): string =>
  texts.hours(hours[weekdayOf(day)]!, breaks[weekdayOf(day)])

/**
 * Where an appointment of this length fits in between those that an open day has. A time at which most of it would come after
 * the shop has closed is offered only where there is no other, though who asks for it gets it.
 */
export function freeHours(day: string, length: string, taken: Slot[], opening: Opening): string[] {
  const { inicio, fim } = opening.hours[weekdayOf(day)]!
  const slots: Slot[] = []
  let slot = criarDataISO(day, inicio, length)
  while (dayOf(slot.dataInicio) === day) {
    slots.push(slot)
    slot = criarDataISO(dayOf(slot.dataFim), hourOf(slot.dataFim), length)
  }
  // One may also begin when another ends.
  const ends = taken.filter(({ dataFim }) => dayOf(dataFim) === day).map(({ dataFim }) => hourOf(dataFim))
  const isFree = ({ dataInicio, dataFim }: Slot) =>
    taken.every(other => other.dataFim <= dataInicio || dataFim <= other.dataInicio) &&
    !breakAt(dataInicio, opening.breaks) &&
    Date.parse(dataInicio) >= Date.now() &&
    inicio <= hourOf(dataInicio) &&
    hourOf(dataInicio) < fim
  const free = [...slots, ...ends.map(hour => criarDataISO(day, hour, length))].filter(isFree)
  const closes = Date.parse(criarDataISO(day, fim, length).dataInicio)
  const inTime = free.filter(({ dataInicio, dataFim }) => Date.parse(dataInicio) + Date.parse(dataFim) <= 2 * closes)
  return [...new Set((inTime.length > 0 ? inTime : free).map(({ dataInicio }) => hourOf(dataInicio)))].toSorted()
}

function breakAt(moment: string, breaks: Opening['breaks']): WeekdayHours | undefined {
  const pause = breaks[weekdayOf(moment)]
  return pause && isWithin(moment, pause) ? pause : undefined
}

const isWithin = (moment: string, { inicio, fim }: WeekdayHours): boolean =>
  inicio <= hourOf(moment) && hourOf(moment) <= fim
