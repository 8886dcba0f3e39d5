import { Button } from '@mantine/core'
import { use, useEffect, useState } from 'react'
import { selectingAccount } from '../../../shared/booking.ts'
import type { GoogleAccount } from '../../../shared/settings.ts'
import { changeSettings, useDashboard, useSetting } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { call, send } from '../../shell.ts'
import { Missing } from '../../ui/Missing.tsx'
import { AccountChoice } from './AccountChoice.tsx'
import { setup } from './setup.ts'

const openAccounts = () => send('open-url-google', useDashboard.getState().selectedInstance)

/** Chooses the account whose calendar takes the appointments; they are linked on a page in the owner's browser. */
export function GoogleAccounts() {
  const translate = useTranslate()
  const { google, file } = use(setup)
  const selected = useSetting('CONTA_GOOGLE_SELECIONADA')
  const accounts = useSetting('CONTAS_GOOGLE').filter(isUsable)
  const isLost = useLostAccess(accounts.find(({ email }) => email === selected)?.refreshToken)
  if (!google) return <Missing>{translate('booking.googleNotSetUp', { file })}</Missing>
  return (
    <AccountChoice
      label={translate('booking.googleAccount')}
      selected={selected}
      emails={accounts.map(({ email }) => email)}
      invitation={translate('booking.noGoogleAccount')}
      problem={isLost ? translate('booking.accessLost') : undefined}
      choose={chosen => changeSettings(selectingAccount(accounts.find(({ email }) => email === chosen)))}
      add={openAccounts}
    >
      <Button variant="default" onClick={openAccounts}>
        {translate('agendamentoT.editarContas')}
      </Button>
    </AccountChoice>
  )
}

const isUsable = ({ acessToken, refreshToken }: GoogleAccount): boolean =>
  Boolean(acessToken?.trim() && refreshToken?.trim())

/** Whether Google refuses the account's token; asked each time that the screen shows. */
function useLostAccess(token?: string): boolean {
  const [lost, setLost] = useState<string>()
  useEffect(() => {
    if (!token) return
    const tell = (hasAccess: boolean) => setLost(hasAccess ? undefined : token)
    // Without an answer nothing is known against the account.
    call('google-access', token).then(tell, () => {})
  }, [token])
  return token !== undefined && lost === token
}
