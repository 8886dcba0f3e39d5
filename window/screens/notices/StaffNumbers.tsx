import { ActionIcon, Button, TextInput, Title } from '@mantine/core'
import { IconPencil, IconX } from '@tabler/icons-react'
import { type FormEvent, type ReactNode, useState } from 'react'
import { changeForm, endForm, type FormKind, useForm, useSetting } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { Missing } from '../../ui/Missing.tsx'
import { PhoneNumber } from '../../ui/PhoneNumber.tsx'
import classes from './notices.module.css'
import { addNumbers, removeNumber, replaceNumber } from './numbers.ts'

const numberForm: FormKind<{ typed: string }> = { label: 'app.resumoconversa', empty: { typed: '' } }

/** The people of the shop who get every notice. */
export function StaffNumbers({ areNeeded }: { areNeeded: boolean }) {
  const translate = useTranslate()
  const numbers = useSetting('NUMEROS_NOTIFICACAO')
  const { typed } = useForm(numberForm)
  return (
    <section className={classes.panel}>
      <Title order={2} size="h4">
        {translate('resumoConversaT.numerosTelefone')}
      </Title>
      <NumberForm
        typed={typed}
        onType={typed => changeForm(numberForm, { typed })}
        onSubmit={() => addNumbers(typed) && endForm(numberForm)}
      >
        <Button type="submit">{translate('resumoConversaT.adicionar')}</Button>
      </NumberForm>
      {areNeeded && numbers.length === 0 && <Missing>{translate('notices.noNumbers')}</Missing>}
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
  const [typed, setTyped] = useState<string>()
  const end = () => setTyped(undefined)
  if (typed !== undefined) {
    return (
      <NumberForm
        // Whoever edits a number has just pressed its button.
        autoFocus
        typed={typed}
        onType={setTyped}
        onSubmit={() => replaceNumber(number, typed) && end()}
        onEscape={end}
      >
        <Button type="submit">{translate('resumoConversaT.salvar')}</Button>
        <Button variant="default" onClick={end}>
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
        // Its country's code is there: no other one goes before it.
        onClick={() => setTyped(`+${number.replace(/\D/g, '')}`)}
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
  typed: string
  onType: (typed: string) => void
  onSubmit: () => void
  onEscape?: () => void
  autoFocus?: boolean
  children: ReactNode
}

function NumberForm({ typed, onType, onSubmit, onEscape, autoFocus, children }: NumberFormProps) {
  const translate = useTranslate()
  function submit(event: FormEvent) {
    event.preventDefault()
    onSubmit()
  }
  return (
    <form className={classes.entry} onSubmit={submit}>
      <TextInput
        type="tel"
        autoFocus={autoFocus}
        aria-label={translate('resumoConversaT.digiteNumeros')}
        placeholder={translate('resumoConversaT.digiteNumeros')}
        value={typed}
        onChange={event => onType(event.target.value)}
        onKeyDown={event => event.key === 'Escape' && onEscape?.()}
      />
      {children}
    </form>
  )
}
