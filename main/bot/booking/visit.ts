import type { InstanceSettings } from '../../../shared/settings.ts'
import type { Outcome } from '../dialogue/index.ts'
import type { Turn } from '../turn.ts'
import type { Calendar } from './calendar.ts'
import type { Texts } from './texts/index.ts'
import type { Appointment, Booking } from './types.ts'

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
export interface BookingQuestion<Form = string> {
  form: Form
  plain?(words: string): string | undefined
  /** Gets an empty answer where nobody understands him. */
  takes(answer: string, visit: Visit): Promise<Outcome<Booking> | undefined>
}

/** A number alone needs no model to be understood. */
export const plainNumber = (words: string): string | undefined => /^\d+$/.exec(words)?.[0]
