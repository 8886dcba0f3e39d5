import { bookingAccount } from '../../shared/booking.ts'
import { useSettings } from './drafts.ts'
import { useConnection } from './store.ts'

/** Whether customers were turned away from the calendar of the chosen account. */
export function useClosedCalendar(): boolean {
  const { closedCalendars = [] } = useConnection()
  return closedCalendars.includes(useSettings(bookingAccount))
}
