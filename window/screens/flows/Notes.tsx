import { Title } from '@mantine/core'
import { type TextKey, useTranslate } from '../../i18n/index.ts'
import classes from './flows.module.css'

/** What somebody who connects a system has to know. */
export function Notes({ title, notes }: { title: TextKey; notes: readonly TextKey[] }) {
  const translate = useTranslate()
  return (
    <div>
      <Title order={3} size="h5">
        {translate(title)}
      </Title>
      <ul className={classes.notes}>
        {notes.map(note => (
          <li key={note}>{translate(note)}</li>
        ))}
      </ul>
    </div>
  )
}
