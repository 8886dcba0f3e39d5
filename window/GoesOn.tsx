import { Button, Text } from '@mantine/core'
import { hasUnsavedWork, useDashboard } from './dashboard/index.ts'
import { confirm } from './dialogs/system/index.ts'
import classes from './GoesOn.module.css'
import { translate, useTranslate } from './i18n/index.ts'
import { send } from './shell.ts'

/** Says where the application goes on after its page is closed, and ends it. */
export function GoesOn() {
  const translate = useTranslate()
  const outlivesPage = useDashboard(state => state.outlivesPage)
  if (!outlivesPage) return null
  return (
    <aside className={classes.line}>
      <Text size="sm">{translate('closed.goesOn')}</Text>
      <Button size="compact-sm" variant="default" onClick={end}>
        {translate('closed.end')}
      </Button>
    </aside>
  )
}

async function end(): Promise<void> {
  const isUnsaved = hasUnsavedWork(useDashboard.getState())
  const question = [isUnsaved && translate('engines.discardQuestion'), translate('closed.endQuestion')]
  if (await confirm(question.filter(Boolean).join('\n'), translate('closed.end'))) send('close-app')
}
