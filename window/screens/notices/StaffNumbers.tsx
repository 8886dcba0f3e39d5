import { ActionIcon, Button, TextInput, Title } from '@mantine/core'
import { IconPencil, IconX } from '@tabler/icons-react'
import { type FormEvent, type ReactNode, useState } from 'react'
import { useSetting } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { Missing } from '../../ui/Missing.tsx'
import { PhoneNumber } from '../../ui/PhoneNumber.tsx'
import classes from './notices.module.css'
import { addNumbers, removeNumber, replaceNumber } from './numbers.ts'

/** The people of the shop who get every notice. */
export function StaffNumbers() {
  const translate = useTranslate()
  const numbers = useSetting('NUMEROS_NOTIFICACAO')
  return (
    <section className={classes.panel}>
      <Title order={2} size="h4">
        {translate('resumoConversaT.numerosTelefone')}
      </Title>
      <NumberForm save={addNumbers}>
        <Button type="submit">{translate('resumoConversaT.adicionar')}</Button>
      </NumberForm>
      {numbers.length === 0 && <Missing>{translate('notices.noNumbers')}</Missing>}
      <ul className={classes.numbers} aria-label={translate('resumoConversaT.numerosTelefone')}>
        {/* Older settings may hold a number twice. */}
        {[...new Set(numbers)].map(number => (
          <li key={number}>
            <StaffNumber number={number} />
          </li>
        ))}
      </ul>
    </section>
  )
}

function StaffNumber({ number }: { number: string }) {
  const translate = useTranslate()
  const [isEdited, setEdited] = useState(false)
  function save(typed: string): boolean {
    const isSaved = replaceNumber(number, typed)
    setEdited(!isSaved)
    return isSaved
  }
  if (isEdited) {
    return (
      <NumberForm number={number} save={save} onEscape={() => setEdited(false)}>
        <Button type="submit">{translate('resumoConversaT.salvar')}</Button>
        <Button variant="default" onClick={() => setEdited(false)}>
          {translate('resumoConversaT.cancelar')}
        </Button>
      </NumberForm>
    )
  }
  return (
    <div className={classes.number}>
      <PhoneNumber number={number} />
      <ActionIcon
        variant="subtle"
        color="gray"
        aria-label={`${translate('resumoConversaT.editar')} ${number}`}
        onClick={() => setEdited(true)}
      >
        <IconPencil size={18} />
      </ActionIcon>
      <ActionIcon
        variant="subtle"
        color="gray"
        aria-label={`${translate('resumoConversaT.excluir')} ${number}`}
        onClick={() => removeNumber(number)}
      >
        <IconX size={18} />
      </ActionIcon>
    </div>
  )
}

interface NumberFormProps {
  /** What the field begins with, and is empty again after it was saved. */
  number?: string
  /** Whether the number could be taken. */
  save: (typed: string) => boolean
  onEscape?: () => void
  children: ReactNode
}

function NumberForm({ number = '', save, onEscape, children }: NumberFormProps) {
  const translate = useTranslate()
  const [typed, setTyped] = useState(number)
  function submit(event: FormEvent) {
    event.preventDefault()
    if (save(typed)) setTyped('')
  }
  return (
    <form className={classes.entry} onSubmit={submit}>
      <TextInput
        type="tel"
        // Whoever edits a number has just pressed its button.
        autoFocus={number !== ''}
        aria-label={translate('resumoConversaT.digiteNumeros')}
        placeholder={translate('resumoConversaT.digiteNumeros')}
        value={typed}
        onChange={event => setTyped(event.target.value)}
        onKeyDown={event => event.key === 'Escape' && onEscape?.()}
      />
      {children}
    </form>
  )
}
