import { HOUR_MS, MINUTE_MS } from '../../../../shared/units.ts'
import type { Slot } from '../types.ts'

// In all of `booking` a day is "2026-03-05", an hour "14:00", and a moment "2026-03-05T14:00:00.000-03:00", by São
// Paulo's clock and not by the computer's: the digits of a moment are its day and its hour. `dates.ts` knows how people
// write them.

/** São Paulo's clock is three hours behind UTC all year. */
export const momentOf = (instant: number | string): string =>
  `${new Date(new Date(instant).getTime() - 3 * HOUR_MS).toISOString().slice(0, -1)}-03:00`

export const dayOf = (moment: string): string => moment.slice(0, 10)
export const hourOf = (moment: string): string => moment.slice(11, 16)

export const saoPauloToday = (): string => dayOf(momentOf(Date.now()))

/** The slot that begins at this hour; its length is "HH:MM". */
export function criarDataISO(day: string, hour: string, length: string): Slot {
  const start = Date.parse(`${day}T${hour}:00-03:00`)
  // A length of nothing is what an emptied field leaves behind, and no calendar takes such an appointment.
  return { dataInicio: momentOf(start), dataFim: momentOf(start + (minutesOf(length) * MINUTE_MS || HOUR_MS)) }
}

/** The hours go on after 24, as Tavrel expects them. */
export function adicionarMinutos(hour: string, duration: string): string {
  const minutes = minutesOf(hour) + minutesOf(duration)
  return [Math.floor(minutes / 60), minutes % 60].map(part => String(part).padStart(2, '0')).join(':')
}

function minutesOf(time: string): number {
  const [hours, minutes] = time.split(':').map(Number)
  return minutes === undefined ? 0 : hours! * 60 + minutes
}
