import { Button } from '@mantine/core'
import { type FormEvent, type ReactNode, type RefObject, useEffect, useRef, useState } from 'react'
import { changeSettings, closeDialog, currentSettings } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { Dialog } from '../Dialog.tsx'
import { confirm } from '../system/index.ts'
import { type Copy, copies } from './copies.ts'
import classes from './engines.module.css'

type Engine = keyof typeof copies

interface Props<E extends Engine> {
  engine: E
  title: string
  /** The group of the dialog's texts. */
  texts: 'gptSettingsDialog' | 'geminiSettingsDialog' | 'grokSettingsDialog'
  /** The fields, which show a copy of the engine's settings and change it. */
  children: (copy: Copy<E>, change: (changes: Partial<Copy<E>>) => void) => ReactNode
}

export function EngineDialog<E extends Engine>({ engine, title, ...form }: Props<E>) {
  const translate = useTranslate()
  const edited = useRef(false)
  const mayClose = async () =>
    !edited.current ||
    confirm(translate('engines.discardQuestion'), translate('engines.discard'), translate('engines.keepEditing'))
  return (
    <Dialog name={engine} title={title} size="lg" mayClose={mayClose}>
      <EngineForm engine={engine} edited={edited} {...form} />
    </Dialog>
  )
}

interface FormProps<E extends Engine> extends Omit<Props<E>, 'title'> {
  edited: RefObject<boolean>
}

function EngineForm<E extends Engine>({ engine, texts, edited, children }: FormProps<E>) {
  const translate = useTranslate()
  const [opened] = useState(() => copies[engine](currentSettings()) as Copy<E>)
  const [copy, setCopy] = useState(opened)
  useEffect(() => {
    edited.current = copy !== opened
  }, [edited, copy, opened])
  function save(event: FormEvent) {
    event.preventDefault()
    changeSettings(copy)
    closeDialog()
  }
  return (
    <form className={classes.form} onSubmit={save} noValidate>
      {children(copy, changes => setCopy(current => ({ ...current, ...changes })))}
      <div className={classes.buttons}>
        <Button variant="default" onClick={closeDialog}>
          {translate(`${texts}.cancelar`)}
        </Button>
        <Button type="submit">{translate(`${texts}.salvar`)}</Button>
      </div>
    </form>
  )
}
