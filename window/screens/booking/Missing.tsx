import { Text } from '@mantine/core'
import type { ReactNode } from 'react'

/** Says what keeps customers from booking, where the owner can mend it. */
export const Missing = ({ children }: { children: ReactNode }) => (
  <Text component="span" size="sm" c="orange.4">
    {children}
  </Text>
)
