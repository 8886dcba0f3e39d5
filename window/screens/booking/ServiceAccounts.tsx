import { Button } from '@mantine/core'
import { use } from 'react'
import { useSetting } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { Missing } from '../../ui/Missing.tsx'
import { AccountChoice } from './AccountChoice.tsx'
import { addAccount, removeAccount, selectAccount } from './accounts.ts'
import { setup } from './setup.ts'

/** Chooses the account of the booking service that takes the appointments. */
export function ServiceAccounts() {
  const translate = useTranslate()
  const { tavrel, file } = use(setup)
  const selected = useSetting('CONTA_TAVREL_SELECIONADA')
  // New settings hold one without an address, which is none.
  const emails = useSetting('CONTAS_TAVREL').flatMap(({ email }) => email || [])
  if (!tavrel) return <Missing>{translate('booking.serviceNotSetUp', { file })}</Missing>
  return (
    <AccountChoice
      label={translate('agendamentoT.selecioneAContaGoogle')}
      selected={selected}
      emails={emails}
      invitation={translate('booking.noServiceAccount')}
      choose={selectAccount}
      add={addAccount}
    >
      <Button variant="default" onClick={removeAccount}>
        {translate('agendamentoT.excluirContaGoogle')}
      </Button>
    </AccountChoice>
  )
}
