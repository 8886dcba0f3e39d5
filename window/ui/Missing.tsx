import { Anchor, Text } from '@mantine/core'
import type { ReactNode } from 'react'
import { type ScreenId, showScreen } from '../dashboard/index.ts'
import { useTranslate } from '../i18n/index.ts'

interface Props {
  children: ReactNode
  /** Where the owner mends it, if not here. */
  screen?: ScreenId
}

/** Says what keeps a feature from its work. */
export function Missing({ children, screen }: Props) {
  const translate = useTranslate()
  return (
    <Text component="span" size="sm" c="orange.4">
      {children}{' '}
      {screen && (
        <Anchor component="button" type="button" size="sm" onClick={() => showScreen(screen)}>
          {translate('lacks.mend')}
        </Anchor>
      )}
    </Text>
  )
}
