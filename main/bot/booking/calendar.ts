import type { InstanceSettings } from '../../../shared/settings.ts'
import type { Answer, Expected, Outcome } from '../dialogue/index.ts'
import type { Turn } from '../turn.ts'
import type { Prompts } from './prompts.ts'
import type { Opening } from './rules/opening.ts'
import type { ClosedReason, Texts } from './texts/index.ts'
import type { Appointment, Booking, Slot } from './types.ts'

/** Who is served, how far the dialogue has come, and where it books. */
export interface Visit {
  turn: Turn
  booking: Booking
  calendar: Calendar
  settings: InstanceSettings
  /** In the shop's language. */
  texts: Texts
}

/** Leads the customer on. */
export type BookingStep = (visit: Visit) => Promise<Outcome<Booking>>

/** What a stage asks the customer, and where his answer leads. */
export interface BookingQuestion {
  expects: Expected<Booking>
  takes(visit: Visit, answer: Answer): Promise<Outcome<Booking>>
  /** What he hears where nobody has understood him; without it the question comes again. */
  again?(visit: Visit): Promise<string>
  isLasting?: boolean
}

export interface Colleague {
  name: string
  booking: Booking
}

/** Nobody can book until the shop has done something. */
export class CalendarClosed extends Error {
  override name = 'CalendarClosed'
  reason: ClosedReason

  constructor(reason: ClosedReason) {
    super(reason)
    this.reason = reason
  }
}

/**
 * What differs between the calendars. Whatever cannot be reached raises: the customer is asked to write again later, or is
 * left to the staff where the calendar is `CalendarClosed`.
 */
export interface Calendar {
  prompts: Prompts
  menu: 'googleMenu' | 'tavrelMenu'
  /** Learns what the whole dialogue needs to know. */
  prepares(visit: Visit): Promise<Partial<Booking>>
  /** Asks the first question of a new appointment. */
  startsBooking: BookingStep
  /** What the customer books, where he can choose it. */
  nameOf?(visit: Visit): string | undefined
  /** Who else may serve the customer, and the booking as it would be then. */
  colleaguesOf(booking: Booking): Colleague[]

  /** When the customer can come. */
  openingFor(visit: Visit): Opening
  isFree(visit: Visit, slot: Slot): Promise<boolean>
  /** The hours that the customer's day has left, unless it is as free as the shop is open, or nobody can tell. */
  hoursLeft(visit: Visit): Promise<string[] | undefined>

  /** "taken": somebody else has got this time since it was found free. */
  books(visit: Visit, slot: Slot): Promise<{ meetLink?: string } | 'taken' | 'refused'>
  /** What a customer hears in place of his appointments, where nobody can tell which are his. */
  hides?(visit: Visit): string | undefined
  /** The customer's coming appointments, in the order in which they are numbered; undefined for an unknown customer. */
  appointmentsOf(visit: Visit): Promise<Appointment[] | undefined>
  /** "unsure": the calendar has accepted it, and goes on showing the appointment. */
  cancels(visit: Visit, appointment: Appointment): Promise<'cancelled' | 'refused' | 'unsure'>
  /** "kept": the old appointment still stands, and the new one does not. */
  moves(visit: Visit, appointment: Appointment, slot: Slot): Promise<'moved' | 'taken' | 'refused' | 'kept'>
  /** Whether the staff hears of new appointments. */
  tellsOfBookings(settings: InstanceSettings): boolean
}
