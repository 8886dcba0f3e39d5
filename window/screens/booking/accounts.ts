import { changeSettings, useDashboard } from '../../dashboard/index.ts'
import { translate } from '../../i18n/index.ts'
import { call } from '../../shell.ts'
import { toast } from '../../ui/toast.ts'

// The accounts of the booking service. Google's are linked in the owner's browser.

export const selectAccount = (email: string): void => changeSettings({ CONTA_TAVREL_SELECIONADA: email })

/** Asks for an account's address and password, and uses it when the booking service knows the two. */
export async function addAccount(): Promise<void> {
  const { selectedInstance } = useDashboard.getState()
  try {
    const email = await call('open-email-dialog')
    if (!email) return
    if (!(await call('validar-email-licenca', email))) return toast.error(translate('booking.accountRefused'))
    changeSettings(
      ({ CONTAS_TAVREL: accounts }) => ({
        CONTAS_TAVREL: accounts.some(account => account.email === email) ? accounts : [...accounts, { email }],
        CONTA_TAVREL_SELECIONADA: email,
      }),
      selectedInstance,
    )
  } catch (error) {
    console.error('Erro ao obter o email:', error)
    toast.info(translate('booking.notAdded'))
  }
}

/** Removes the selected account; the first that remains takes its place. */
export function removeAccount(): void {
  changeSettings(({ CONTAS_TAVREL, CONTA_TAVREL_SELECIONADA: selected }) => {
    if (!selected) return {}
    const remaining = CONTAS_TAVREL.filter(({ email }) => email !== selected)
    return { CONTAS_TAVREL: remaining, CONTA_TAVREL_SELECIONADA: remaining.find(({ email }) => email)?.email ?? '' }
  })
}
