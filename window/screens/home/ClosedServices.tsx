import { useClosedCalendar, useRefusedBilling, useSetting } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { Missing } from '../../ui/Missing.tsx'

/** Says which services turn the shop away, so that its customers are left to its people. */
export function ClosedServices() {
  const translate = useTranslate()
  const isCalendarClosed = useClosedCalendar()
  const isKeyRefused = useRefusedBilling()
  const takesBookings = useSetting('AGENDAMENTO_FLAG') === true
  const sendsInvoices = useSetting('ASAAS') === true
  return (
    <>
      {isCalendarClosed && takesBookings && (
        <div>
          <Missing screen="agendamento">{translate('booking.closed')}</Missing>
        </div>
      )}
      {isKeyRefused && sendsInvoices && (
        <div>
          <Missing screen="configuracoes-asaas">{translate('billing.refused')}</Missing>
        </div>
      )}
    </>
  )
}
