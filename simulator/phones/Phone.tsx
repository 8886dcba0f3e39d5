/*
 * Frames a phone: the holder's name, number and optional controls above, then a screen with a
 * status bar and whatever children the caller passes. CustomerPhone and OwnerPhone both build on
 * it, so a change here shows in both.
 */
import { Avatar, Text } from '@mantine/core'
import { IconAntennaBars5, IconBattery4 } from '@tabler/icons-react'
import type { ReactNode } from 'react'
import { readableNumber } from '../../shared/phone-numbers.ts'
import type { Person } from './people.ts'
import styles from './phones.module.css'
import { timeOf } from './time.ts'

interface Props {
  holder: Person
  /**
   * An instant that Date can parse; the status bar shows it as São Paulo time, not the browser's.
   */
  now: string
  /** What can be done with the phone itself. */
  action?: ReactNode
  children: ReactNode
}

export function Phone({ holder, now, action, children }: Props) {
  return (
    <section className={styles.place} aria-label={`Telefone de ${holder.name}`}>
      <div className={styles.holder}>
        <Avatar name={holder.name} color="initials" size="md" />
        <div className={styles.grows}>
          <Text fw={600} truncate>
            {holder.name}
          </Text>
          <Text size="xs" c="dimmed" truncate>
            {readableNumber(holder.number)}
          </Text>
        </div>
        {action}
      </div>
      <div className={styles.phone}>
        <div className={styles.statusBar}>
          <span>{timeOf(now)}</span>
          <IconAntennaBars5 size={15} />
          <IconBattery4 size={18} />
        </div>
        {children}
      </div>
    </section>
  )
}
