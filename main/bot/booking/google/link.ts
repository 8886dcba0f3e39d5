import { createHash, randomBytes } from 'node:crypto'
import * as v from 'valibot'
import { selectingAccount } from '../../../../shared/booking.ts'
import type { GoogleAccount, InstanceSettings } from '../../../../shared/settings.ts'
import { config } from '../../../config.ts'
import { changeSettings, findSettings } from '../../../settings/index.ts'
import { getAllInstances } from '../../../storage/index.ts'
import { reportFeature } from '../../../whatsapp/status.ts'
import { askForTokens } from './account.ts'
import { askGoogle, googleAddress } from './requests.ts'

const CALENDAR = 'https://www.googleapis.com/auth/calendar'

/** The page of Google on which the owner allows the application into a calendar; it leads back to `redirect_uri`. */
export function consentAddress(state: string, verifier: string, redirect_uri: string): string {
  const query = new URLSearchParams({
    client_id: config.PEXARO_GOOGLE_CLIENT_ID,
    response_type: 'code',
    redirect_uri,
    scope: `openid email ${CALENDAR}.events.owned`,
    state,
    code_challenge: createHash('sha256').update(verifier).digest('base64url'),
    code_challenge_method: 'S256',
    access_type: 'offline',
    // Without being asked again, an account that was linked before gives no lasting access.
    prompt: 'consent select_account',
  })
  return `${googleAddress('accounts.google.com/o/oauth2/v2/auth')}?${query}`
}

/** A name that nobody can guess. */
export const randomName = (): string => randomBytes(32).toString('base64url')

const tokens = v.object({
  access_token: v.string(),
  refresh_token: v.optional(v.string()),
  scope: v.string(),
  id_token: v.string(),
})

/** The account that the owner has allowed the application into; undefined where he has kept its calendar to himself. */
export async function findAccount(
  code: string,
  code_verifier: string,
  redirect_uri: string,
): Promise<GoogleAccount | undefined> {
  const grant = { grant_type: 'authorization_code', code, code_verifier, redirect_uri }
  const { access_token, refresh_token, scope, id_token } = await askForTokens(grant, tokens)
  if (!refresh_token || !scope.includes(CALENDAR)) return undefined
  const person = JSON.parse(Buffer.from(id_token.split('.')[1]!, 'base64url').toString())
  return { email: person.email, acessToken: access_token, refreshToken: refresh_token }
}

export const linkedAccounts = ({ CONTAS_GOOGLE }: InstanceSettings): GoogleAccount[] =>
  CONTAS_GOOGLE.filter(({ email }) => email)

export const linkAccount = (instanceId: string, account: GoogleAccount): void =>
  changeAccounts(instanceId, accounts => [...accounts.filter(({ email }) => email !== account.email), account])

export async function removeAccount(instanceId: string, email: string): Promise<void> {
  const removed = linkedAccounts(findSettings(instanceId)!).find(account => account.email === email)
  if (!removed) return
  changeAccounts(instanceId, accounts => accounts.filter(account => account.email !== email))
  // Google would end the access of every shop that has linked it.
  const isStillUsed = getAllInstances().some(id =>
    findSettings(id)?.CONTAS_GOOGLE.some(account => account.email === email),
  )
  if (!isStillUsed) await revoke(removed)
}

/** Bookings stay with the selected account; where there is none, the first one takes them. */
function changeAccounts(instanceId: string, change: (accounts: GoogleAccount[]) => GoogleAccount[]): void {
  changeSettings(instanceId, settings => {
    const accounts = change(linkedAccounts(settings))
    const selected = accounts.find(({ email }) => email === settings.CONTA_GOOGLE_SELECIONADA)
    return { CONTAS_GOOGLE: accounts, ...selectingAccount(selected ?? accounts[0]) }
  })
  reportFeature(instanceId, 'noCalendar', false)
}

/** The account is forgotten here in any case, so a failure changes nothing for the owner. */
async function revoke({ refreshToken }: GoogleAccount): Promise<void> {
  const body = new URLSearchParams({ token: refreshToken })
  await askGoogle(googleAddress('oauth2.googleapis.com/revoke'), v.unknown(), { method: 'POST', body }).catch(error =>
    console.warn('⚠️ O Google não encerrou o acesso à conta removida:', error),
  )
}
