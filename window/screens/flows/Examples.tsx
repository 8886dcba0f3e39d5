import { Text } from '@mantine/core'
import { useTranslate } from '../../i18n/index.ts'
import { Example } from './Example.tsx'
import { examples } from './examples.ts'
import { Notes } from './Notes.tsx'
import { Reference } from './Reference.tsx'

const notes = [
  'flows.everyWebhook',
  'flows.kindOfWebhook',
  'flows.placeOfText',
  'flows.fromMe',
  'flows.post',
  'flows.timeout',
] as const

export function Examples() {
  const translate = useTranslate()
  return (
    <Reference title="flows.examples">
      <Text size="sm">{translate('flows.examplesHelp')}</Text>
      <div>
        {examples.map(({ name, ...example }) => (
          <Example key={name} {...example} title={translate(`flows.${name}`)} text={translate(`flows.${name}Help`)} />
        ))}
      </div>
      <Notes title="flows.notes" notes={notes} />
    </Reference>
  )
}
