import { told } from '../../../../shared/told.ts'
import { onCall, showInputDialog } from '../../../shell/index.ts'

/** Adds accounts of Tavrel; the window keeps their addresses. */
export function tavrelChannels(): void {
  onCall('open-email-dialog', askEmail)
  onCall('validar-email-licenca', (_page, email) => ownsAccount(email))
}

async function askEmail(): Promise<string | null> {
  const email = await showInputDialog({
    title: told.addAccount,
    label: told.accountEmail,
    placeholder: 'loja@exemplo.com.br',
    inputType: 'email',
  })
  return email?.trim() || null
}

/** The password goes to Tavrel and is kept nowhere. */
async function ownsAccount(email: string): Promise<boolean> {
  const password = await showInputDialog({
    title: told.enterPassword,
    label: told.passwordOf.replace('{{email}}', () => email),
    placeholder: told.password,
    inputType: 'password',
  })
  if (password === null) throw new Error('A senha não foi informada.')
  const { isAccount } = await import('./account.ts')
  return isAccount(email, password.trim())
}
