import { useEffect } from 'react'
import { bookingAccount } from '../../shared/booking.ts'
import { endOfKey } from '../../shared/engines.ts'
import { send } from '../shell.ts'
import { useSavedSettings, useSetting, useSettings } from './drafts.ts'
import { useConnection, useDashboard } from './store.ts'

/** Whether customers were turned away from the calendar of the chosen account. */
export function useClosedCalendar(): boolean {
  const { closedCalendars = [] } = useConnection()
  return closedCalendars.includes(useSettings(bookingAccount))
}

/** Whether the billing service has refused the key that the owner has saved or typed. */
export function useRefusedBilling(): boolean {
  const { refusedKeys = [] } = useConnection()
  useBillingCheck()
  return refusedKeys.includes(endOfKey(useSetting('ASAAS_KEY')))
}

/** Asks each time that the owner looks: the first customer who wants his invoices is not to find out. */
function useBillingCheck(): void {
  const instanceId = useDashboard(({ selectedInstance }) => selectedInstance)
  const key = useSavedSettings(({ ASAAS, ASAAS_KEY }) => ASAAS && ASAAS_KEY)
  useEffect(() => {
    if (key) send('check-billing', { instanceId, key })
  }, [instanceId, key])
}
