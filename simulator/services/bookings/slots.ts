import type { BookedAppointment, BookedService, BookingRecords, WorkingDay } from '../records.ts'
import { inZone } from '../zones.ts'

/** The time that an appointment takes of a member of staff. */
type Slot = Pick<BookedAppointment, 'date' | 'time' | 'staff_id' | 'business_id'>

const WEEK = [1, 2, 3, 4, 5, 6, 7]
const WEEKEND = [1, 7]
const STEP_MINUTES = 30
const DAY_MINUTES = 24 * 60

export const workingDays = ({ staffs, working_days }: BookingRecords): WorkingDay[] =>
  working_days ??
  staffs.flatMap(({ id }) =>
    WEEK.map(day => ({
      day,
      staff_id: id,
      ...(WEEKEND.includes(day) ? { start: null, end: null } : { start: '09:00', end: '18:00' }),
    })),
  )

/** Whether a slot can be booked; an appointment that moves there does not stand in its own way. */
export function isFree(records: BookingRecords, slot: Slot, now: Date, moved?: BookedAppointment): boolean {
  const [start, end] = minutesOf(slot.time)
  const weekday = new Date(slot.date).getUTCDay() + 1
  const overlaps = (time: string) => minutesOf(time)[0] < end && minutesOf(time)[1] > start
  const isOpen = workingDays(records)
    .filter(({ day, staff_id }) => Number(day) === weekday && isSame(staff_id, slot.staff_id))
    .some(hours => hours.start && hours.end && minutesOf(hours.start)[0] <= start && end <= minutesOf(hours.end)[0])
  const isPause = records.working_times.some(({ day, start, end }) => day === weekday && overlaps(`${start}-${end}`))
  const isTaken = records.appointments
    .filter(other => other !== moved && other.date === slot.date && overlaps(other.time))
    .some(other => isSame(other.staff_id, slot.staff_id) && isOf(other.business_id, slot.business_id))
  const isPast = `${slot.date}T${clockOf(start)}` < inZone(now, 'America/Sao_Paulo').slice(0, 16)
  return isOpen && !isPause && !isTaken && !isPast
}

/** The times that the same day has to offer in place of a slot, with their seconds. */
export function othersThan(slot: Slot, records: BookingRecords, now: Date): string[] {
  const [start, end] = minutesOf(slot.time)
  const starts = Array.from({ length: DAY_MINUTES / STEP_MINUTES }, (_, step) => step * STEP_MINUTES)
  const left = starts.filter(from => isFree(records, { ...slot, time: rangeOf(from, end - start) }, now))
  return left.map(from => `${clockOf(from)}:00`)
}

export const lengthOf = ({ duration, duration_type }: BookedService): number =>
  duration * (duration_type === 'hour' ? 60 : 1)

/** "HH:MM-HH:MM" */
export const rangeOf = (start: number, length: number): string => `${clockOf(start)}-${clockOf(start + length)}`

/** Start and end of a range in minutes since midnight; a time alone is its own end. */
export function minutesOf(time: string): [number, number] {
  const [start = 0, end = start] = time.split('-').map(clock => {
    const [hours, minutes] = clock.split(':').map(Number)
    return hours! * 60 + minutes!
  })
  return [start, end]
}

const clockOf = (minutes: number): string =>
  [minutes / 60, minutes % 60].map(part => String(Math.floor(part)).padStart(2, '0')).join(':')

/** A query has texts only. */
export const isSame = (one: unknown, other: unknown): boolean => String(one) === String(other)

/** What names no owner is everybody's. */
export const isOf = (owner: unknown, asked: unknown): boolean => owner === undefined || isSame(owner, asked)
