import { Button, TextInput } from '@mantine/core'
import { type FormEvent, useState } from 'react'
import { useTranslate } from '../../i18n/index.ts'
import classes from './system.module.css'

export function PathLine({ path, go }: { path: string; go: (path: string) => void }) {
  const translate = useTranslate()
  const [typed, setTyped] = useState(path)
  function submit(event: FormEvent) {
    event.preventDefault()
    go(typed)
  }
  return (
    <form className={classes.path} onSubmit={submit}>
      <Button variant="default" aria-label={translate('dialogs.folderAbove')} onClick={() => go('..')}>
        ↑
      </Button>
      <TextInput
        aria-label={translate('dialogs.folder')}
        value={typed}
        onChange={event => setTyped(event.currentTarget.value)}
      />
    </form>
  )
}
