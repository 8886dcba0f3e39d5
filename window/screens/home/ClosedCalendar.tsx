import { Text } from '@mantine/core'
import { useClosedCalendar, useSetting } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'

/** Says that customers who want an appointment are left to the shop's people. */
export function ClosedCalendar() {
  const translate = useTranslate()
  const isClosed = useClosedCalendar()
  const isOn = useSetting('AGENDAMENTO_FLAG') === true
  return isClosed && isOn ? <Text c="orange.4">{translate('booking.closed')}</Text> : null
}
