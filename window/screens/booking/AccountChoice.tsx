import { Button } from '@mantine/core'
import type { ReactNode } from 'react'
import { useSetting } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { Choice } from '../../ui/fields/index.ts'
import { Missing } from '../../ui/Missing.tsx'

interface Props {
  label: string
  selected: string
  emails: string[]
  /** Said while there is none although customers may book. */
  invitation: string
  /** What keeps the selected one from taking appointments. */
  problem?: string
  choose: (email: string) => void
  add: () => void
  /** What else can be done with the accounts. */
  children: ReactNode
}

/** The accounts of a calendar, and behind them the way to a further one. */
export function AccountChoice({ label, selected, emails, invitation, problem, choose, add, children }: Props) {
  const translate = useTranslate()
  const isOn = useSetting('AGENDAMENTO_FLAG') === true
  const addition = translate('agendamentoT.adicionarUmaNovaConta')
  if (emails.length === 0) {
    return (
      <>
        {isOn && <Missing>{invitation}</Missing>}
        <Button onClick={add}>{addition}</Button>
      </>
    )
  }
  return (
    <>
      <Choice
        label={label}
        value={selected}
        options={[...emails.map(email => ({ value: email, label: email })), { value: '', label: addition }]}
        error={isOn && (emails.includes(selected) ? problem : translate('booking.noneChosen'))}
        onChoose={email => (email ? choose(email) : add())}
      />
      {children}
    </>
  )
}
