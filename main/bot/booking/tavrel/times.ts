import { adicionarMinutos, dayOf, hourOf } from '../rules/clock.ts'
import type { Slot } from '../types.ts'
import type { TavrelService } from './records.ts'

// Tavrel writes a time as "14:00-15:30".

/** A time's start and length, in minutes. */
export function minutesOf(time: string): { start: number; length: number } {
  const [start = 0, end = start] = time.split('-').map(clock => {
    const [hours = 0, minutes = 0] = clock.split(':').map(Number)
    return hours * 60 + minutes
  })
  return { start, length: end - start }
}

const units: Record<string, number> = { hour: 60, minute: 1 }

/** A service's length in minutes; an hour where it names none. */
export const lengthOf = ({ duration, duration_type }: TavrelService): number =>
  duration * (units[duration_type] ?? 0) || 60

/** The time that begins with a slot and takes so many minutes. */
export function timeOf({ dataInicio }: Slot, minutes: number): { date: string; time: string } {
  const start = hourOf(dataInicio)
  return { date: dayOf(dataInicio), time: `${start}-${adicionarMinutos(start, `00:${minutes}`)}` }
}
