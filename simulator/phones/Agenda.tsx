import { Text, ThemeIcon } from '@mantine/core'
import { IconCalendarEvent } from '@tabler/icons-react'
import type { WorldRecords } from '../services/records.ts'
import { type Entry, entriesOf } from './entries.ts'
import styles from './phones.module.css'
import { dayOf, timeOf } from './time.ts'
import { useAnswer } from './world.ts'

/** What stands in the calendars of the shops. */
export function Agenda() {
  const world = useAnswer<WorldRecords>('/api/world')
  const days = Map.groupBy(world ? entriesOf(world) : [], ({ start }) => dayOf(start))
  return (
    <section className={styles.agenda} aria-label="Agenda">
      <div className={styles.holder}>
        <ThemeIcon variant="light" size="lg" radius="xl">
          <IconCalendarEvent size={20} />
        </ThemeIcon>
        <div className={styles.grows}>
          <Text fw={600}>Agenda</Text>
          <Text size="xs" c="dimmed">
            Google e Quendra
          </Text>
        </div>
      </div>
      <div className={styles.days}>
        {days.size === 0 && (
          <Text size="sm" c="dimmed">
            Ninguém agendou ainda. Ative o agendamento no Pexaro e peça um horário como cliente.
          </Text>
        )}
        {[...days].map(([day, entries]) => (
          <section key={day} aria-label={day}>
            <Text size="xs" fw={600} c="dimmed">
              {day}
            </Text>
            {entries.map(entry => (
              <Appointment key={entry.id} {...entry} />
            ))}
          </section>
        ))}
      </div>
    </section>
  )
}

const Appointment = ({ start, end, title, details, calendar }: Entry) => (
  <article className={styles.appointment}>
    <Text size="xs" c="lime">
      {end ? `${timeOf(start)} – ${timeOf(end)}` : 'Dia inteiro'}
    </Text>
    <Text size="sm" fw={600}>
      {title}
    </Text>
    {details && (
      <Text size="xs" className={styles.details}>
        {details}
      </Text>
    )}
    <Text size="xs" c="dimmed" truncate>
      {calendar}
    </Text>
  </article>
)
