import { Text, Title } from '@mantine/core'
import { useTranslate } from '../../i18n/index.ts'
import { Example } from './Example.tsx'
import { examples } from './examples.ts'
import classes from './flows.module.css'
import { Notes } from './Notes.tsx'

const notes = ['flows.everyWebhook', 'flows.kindOfWebhook', 'flows.post', 'flows.timeout'] as const

export function Examples() {
  const translate = useTranslate()
  return (
    <section className={classes.panel}>
      <div>
        <Title order={2} size="h4">
          {translate('flows.examples')}
        </Title>
        <Text size="sm">{translate('flows.examplesHelp')}</Text>
      </div>
      <div>
        {examples.map(({ name, ...example }) => (
          <Example key={name} {...example} title={translate(`flows.${name}`)} text={translate(`flows.${name}Help`)} />
        ))}
      </div>
      <Notes title="flows.notes" notes={notes} />
    </section>
  )
}
