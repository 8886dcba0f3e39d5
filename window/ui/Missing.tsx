import { Text } from '@mantine/core'
import type { ReactNode } from 'react'

/** Says what keeps a feature from its work, where the owner can mend it. */
export const Missing = ({ children }: { children: ReactNode }) => (
  <Text component="span" size="sm" c="orange.4">
    {children}
  </Text>
)
