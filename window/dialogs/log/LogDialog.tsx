import { Button, Text } from '@mantine/core'
import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { isSameJson } from '../../../shared/merge.ts'
import { useTranslate } from '../../i18n/index.ts'
import { call, send } from '../../shell.ts'
import { toast } from '../../ui/toast.ts'
import { Dialog } from '../Dialog.tsx'
import classes from './LogDialog.module.css'

const REFRESH_MS = 1000

export function LogDialog() {
  const translate = useTranslate()
  return (
    <Dialog name="logs" title={translate('logsDialog.titulo')} size="xl">
      <Log />
    </Dialog>
  )
}

function Log() {
  const translate = useTranslate()
  const lines = useLogLines()
  const area = useRef<HTMLDivElement>(null)
  const follows = useRef(true)
  // biome-ignore lint/correctness/useExhaustiveDependencies: new lines come into view, unless somebody reads older ones
  useLayoutEffect(() => {
    if (follows.current) area.current?.scrollTo({ top: area.current.scrollHeight })
  }, [lines])
  async function copy() {
    const text = (lines ?? []).join('\n')
    // The application may run on a server, whose clipboard is not the owner's.
    await navigator.clipboard.writeText(text).catch(() => send('copy-logs', text))
    toast.success(translate('logsDialog.copiados'))
  }
  return (
    <>
      <Text c="dimmed" size="sm">
        {translate('logsDialog.registros')}
      </Text>
      <div
        className={classes.lines}
        ref={area}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: otherwise the keys could not scroll
        tabIndex={0}
        onScroll={({ currentTarget: { scrollTop, clientHeight, scrollHeight } }) => {
          follows.current = scrollTop + clientHeight > scrollHeight - 8
        }}
      >
        {lines?.map((line, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a line is nothing but its text
          <div key={index}>{line}</div>
        ))}
        {lines?.length === 0 && translate('logsDialog.nenhumLogDisponivel')}
      </div>
      <Button variant="default" onClick={copy}>
        {translate('logsDialog.copiarLogs')}
      </Button>
    </>
  )
}

/** The main process's newest lines, for as long as somebody looks at them. */
function useLogLines(): string[] | undefined {
  const [lines, setLines] = useState<string[]>()
  useEffect(() => {
    const refresh = async () => {
      // Without a connection the lines stay as they are.
      const newest = await call('get-logs').catch(() => undefined)
      if (newest) setLines(shown => (isSameJson(shown, newest) ? shown : newest))
    }
    void refresh()
    const timer = setInterval(refresh, REFRESH_MS)
    return () => clearInterval(timer)
  }, [])
  return lines
}
