import { Text } from '@mantine/core'
import { accountName } from '../../../shared/instances.ts'
import { useDashboard } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'

/** Tells an owner who has paired two accounts with one phone why one of them answers nobody. */
export function SharedPhone() {
  const translate = useTranslate()
  const other = useDashboard(({ connections, selectedInstance }) => {
    const phone = connections.get(selectedInstance)?.phone
    return phone && [...connections.keys()].find(id => id !== selectedInstance && connections.get(id)?.phone === phone)
  })
  return other && <Text c="orange.4">{translate('answering.sharedPhone', { account: accountName(other) })}</Text>
}
