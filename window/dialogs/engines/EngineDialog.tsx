import { Button } from '@mantine/core'
import { type FormEvent, type ReactNode, useEffect, useState } from 'react'
import {
  changeForm,
  changeSettings,
  closeDialog,
  currentSettings,
  endForm,
  type FormKind,
  mayDiscard,
  useForm,
} from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { Dialog } from '../Dialog.tsx'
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

export const EngineDialog = <E extends Engine>({ title, ...form }: Props<E>) => (
  <Dialog name={form.engine} title={title} size="lg" mayClose={() => mayDiscard(`${form.texts}.titulo`)}>
    <EngineForm {...form} />
  </Dialog>
)

function EngineForm<E extends Engine>({ engine, texts, children }: Omit<Props<E>, 'title'>) {
  const translate = useTranslate()
  const [kind] = useState(
    (): FormKind<Copy<E>> => ({ label: `${texts}.titulo`, empty: copies[engine](currentSettings()) as Copy<E> }),
  )
  const copy = useForm(kind)
  useEffect(() => () => endForm(kind), [kind])
  function save(event: FormEvent) {
    event.preventDefault()
    changeSettings(copy)
    closeDialog()
  }
  return (
    <form className={classes.form} onSubmit={save} noValidate>
      {children(copy, changes => changeForm(kind, changes))}
      <div className={classes.buttons}>
        <Button variant="default" onClick={closeDialog}>
          {translate(`${texts}.cancelar`)}
        </Button>
        <Button type="submit">{translate(`${texts}.salvar`)}</Button>
      </div>
    </form>
  )
}
