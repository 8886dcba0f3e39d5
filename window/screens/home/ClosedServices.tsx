import { Text } from '@mantine/core'
import { useClosedCalendar, useRefusedBilling, useSetting } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'

/** Says which services turn the shop away, so that its customers are left to its people. */
export function ClosedServices() {
  const translate = useTranslate()
  const isCalendarClosed = useClosedCalendar()
  const isKeyRefused = useRefusedBilling()
  const takesBookings = useSetting('AGENDAMENTO_FLAG') === true
  const sendsInvoices = useSetting('ASAAS') === true
  return (
    <>
      {isCalendarClosed && takesBookings && <Text c="orange.4">{translate('booking.closed')}</Text>}
      {isKeyRefused && sendsInvoices && <Text c="orange.4">{translate('billing.refused')}</Text>}
    </>
  )
}
