import { Text } from '@mantine/core'
import { formatNumber, useTranslate } from '../../i18n/index.ts'

const MOST_SHOWN = 3

/** Names what stands among telephone numbers and is none. */
export function NoNumbers({ entries }: { entries: string[] }) {
  const translate = useTranslate()
  if (entries.length === 0) return null
  return (
    <Text size="sm" c="orange.4">
      {translate('lists.refusedNumbers', { entries: entries.slice(0, MOST_SHOWN).join(', ') })}
      {entries.length > MOST_SHOWN && ` (+${formatNumber(entries.length - MOST_SHOWN)})`}
    </Text>
  )
}
