import { Button, Text } from '@mantine/core'
import { useEffect, useState } from 'react'
import type { Crash } from '../../../shared/channels.ts'
import { LONGEST_PAUSE_MS } from '../../../shared/whatsapp.ts'
import { formatMoment, useTranslate } from '../../i18n/index.ts'
import { call, send } from '../../shell.ts'
import classes from './Home.module.css'

/** Tells an owner whose window has opened anew by itself what has happened. */
export function CrashNotice() {
  const translate = useTranslate()
  const [crash, setCrash] = useState<Crash | null>(null)
  useEffect(() => void call('get-crash').then(setCrash), [])
  if (!crash) return null
  const { at, over } = crash
  const text = over - at < LONGEST_PAUSE_MS ? 'crash.once' : 'crash.often'
  const close = () => {
    send('crash-read')
    setCrash(null)
  }
  return (
    <div className={classes.crash} role="alert">
      <Text c="orange.4">{translate(text, { time: formatMoment(at), over: formatMoment(over) })}</Text>
      <Button variant="default" size="xs" onClick={close}>
        {translate('crash.read')}
      </Button>
    </div>
  )
}
