import { Text } from '@mantine/core'
import { readableNumber } from '../../../shared/phone-numbers.ts'
import { useConnection } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'

/** Names who has typed wrong passwords for campaigns: whoever finds it writes to anybody in the shop's name. */
export function Guessers() {
  const translate = useTranslate()
  const { guessers = [] } = useConnection()
  if (guessers.length === 0) return null
  const numbers = guessers.map(number => (number ? readableNumber(number) : translate('answering.hiddenNumber')))
  return <Text c="orange.4">{translate('campaigns.guessed', { numbers: numbers.join(', ') })}</Text>
}
