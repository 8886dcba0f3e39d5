import { Button, Text } from '@mantine/core'
import { useEffect, useState } from 'react'
import { formatMoment, useTranslate } from '../../i18n/index.ts'
import { call, send } from '../../shell.ts'
import classes from './Home.module.css'

/** Tells an owner whose window has opened anew by itself what has happened. */
export function CrashNotice() {
  const translate = useTranslate()
  const [crashedAt, setCrashedAt] = useState<number | null>(null)
  useEffect(() => void call('get-crash').then(setCrashedAt), [])
  if (!crashedAt) return null
  const close = () => {
    send('crash-read')
    setCrashedAt(null)
  }
  return (
    <div className={classes.crash} role="alert">
      <Text c="orange.4">{translate('crash.text', { time: formatMoment(crashedAt) })}</Text>
      <Button variant="default" size="xs" onClick={close}>
        {translate('crash.read')}
      </Button>
    </div>
  )
}
