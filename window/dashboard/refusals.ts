import { bookingAccount } from '../../shared/booking.ts'
import { endOfKey } from '../../shared/engines.ts'
import { useSetting, useSettings } from './drafts.ts'
import { useConnection } from './store.ts'

/** Whether customers were turned away from the calendar of the chosen account. */
export function useClosedCalendar(): boolean {
  const { closedCalendars = [] } = useConnection()
  return closedCalendars.includes(useSettings(bookingAccount))
}

/** Whether the billing service has refused the key that the owner has saved or typed. */
export function useRefusedBilling(): boolean {
  const { refusedKeys = [] } = useConnection()
  return refusedKeys.includes(endOfKey(useSetting('ASAAS_KEY')))
}
