import type { Opening } from './rules/opening.ts'
import type { Appointment, Booking, Slot } from './types.ts'
import type { BookingStep, Visit } from './visit.ts'

/** What the booking asks of either calendar. One that cannot be reached raises. */
export interface Calendar {
  menu: 'googleMenu' | 'tavrelMenu'
  /** Gets access, and learns what the whole dialogue needs to know. */
  prepares(visit: Visit): Promise<Partial<Booking>>
  /** Asks the first question of a new appointment. */
  startsBooking: BookingStep
  openingFor(visit: Visit): Opening
  /** True, or the hours that this day has left. */
  isFree(visit: Visit, slot: Slot): Promise<true | string[]>
  /** "taken": somebody else has got this time since it was found free. */
  books(visit: Visit, slot: Slot): Promise<{ meetLink?: string } | 'taken' | 'refused'>
  /** The customer's coming appointments, in the order in which they are numbered; undefined for an unknown customer. */
  appointmentsOf(visit: Visit): Promise<Appointment[] | undefined>
  /** Whether the calendar has accepted it. */
  cancels(visit: Visit, appointment: Appointment): Promise<boolean>
  moves(visit: Visit, appointment: Appointment, slot: Slot): Promise<'moved' | 'taken' | 'refused'>
}

/** Nobody can book until the shop has done something, which the message says for its owner. */
export class CalendarClosed extends Error {
  override name = 'CalendarClosed'
}
