import type { InstanceSettings } from '../../../shared/settings.ts'
import type { Outcome } from '../dialogue/index.ts'
import type { Turn } from '../turn.ts'
import type { Opening } from './rules/opening.ts'
import type { Texts } from './texts/index.ts'
import type { Appointment, Booking, Slot } from './types.ts'

/** A customer's turn in the booking, with the calendar and the settings that count for it. */
export interface Visit {
  turn: Turn
  booking: Booking
  calendar: Calendar
  settings: InstanceSettings
  /** In the shop's language. */
  texts: Texts
}

/** The appointment that the customer wants to move or to cancel. */
export const chosenIn = ({ agendamentosGeral, escolhasUsuarios = 0 }: Booking): Appointment | undefined =>
  agendamentosGeral[escolhasUsuarios - 1]

export type BookingStep = (visit: Visit) => Promise<Outcome<Booking>>

/** A question of the dialogue, whose step gets the whole visit. */
export interface BookingQuestion {
  tells: string | ((booking: Booking) => string)
  form?: string
  plain?(words: string): string | undefined
  /** Gets an empty answer where nobody understands him. */
  takes(answer: string, visit: Visit): Promise<Outcome<Booking> | undefined>
}

/** A number alone needs no model to be understood. */
export const plainNumber = (words: string): string | undefined => /^\d+$/.exec(words)?.[0]

/** Nobody can book until the shop has done something, which the message says for its owner. */
export class CalendarClosed extends Error {
  override name = 'CalendarClosed'
}

/** All that differs between the calendars. A calendar that cannot be reached raises. */
export interface Calendar {
  menu: 'googleMenu' | 'tavrelMenu'
  /** Learns what the whole dialogue needs to know. */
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
