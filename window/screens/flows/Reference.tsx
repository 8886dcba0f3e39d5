import { Title } from '@mantine/core'
import type { ReactNode } from 'react'
import { type TextKey, useTranslate } from '../../i18n/index.ts'
import classes from './flows.module.css'

interface Props {
  title: TextKey
  isOpen?: boolean
  children: ReactNode
}

/** What the owner hands to whoever builds his system, folded until then. */
export function Reference({ title, isOpen, children }: Props) {
  const translate = useTranslate()
  return (
    <details className={classes.reference} open={isOpen}>
      <summary>
        <Title order={2} size="h4">
          {translate(title)}
        </Title>
      </summary>
      <div>{children}</div>
    </details>
  )
}
