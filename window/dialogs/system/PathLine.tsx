import { Button, TextInput } from '@mantine/core'
import { type FormEvent, useState } from 'react'
import classes from './system.module.css'
import { texts } from './texts.ts'

export function PathLine({ path, go }: { path: string; go: (path: string) => void }) {
  const [typed, setTyped] = useState(path)
  function submit(event: FormEvent) {
    event.preventDefault()
    go(typed)
  }
  return (
    <form className={classes.path} onSubmit={submit}>
      <Button variant="default" aria-label={texts.folderAbove} onClick={() => go('..')}>
        ↑
      </Button>
      <TextInput aria-label={texts.folder} value={typed} onChange={event => setTyped(event.currentTarget.value)} />
    </form>
  )
}
