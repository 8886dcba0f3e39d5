import type { GoogleAccount, InstanceSettings } from '../../../../shared/settings.ts'
import { config } from '../../../config.ts'
import { askGoogle, googleAddress } from './requests.ts'

/** Whether this installation is known to Google; without that no account can be linked or used. */
export const isConfigured = (): boolean => Boolean(config.PEXARO_GOOGLE_CLIENT_ID && config.PEXARO_GOOGLE_CLIENT_SECRET)

/** The account whose calendar takes the bookings. */
export function getCredentialsForLicenseEmail(instance: InstanceSettings): GoogleAccount | undefined {
  const { CONTAS_GOOGLE, CONTA_GOOGLE_SELECIONADA } = instance
  const account = CONTAS_GOOGLE.find(({ email }) => email === CONTA_GOOGLE_SELECIONADA)
  if (!account) console.error('❌ Nenhuma conta Google corresponde ao e-mail selecionado:', CONTA_GOOGLE_SELECIONADA)
  return account
}

async function getNewAccessToken(refreshToken: string): Promise<string> {
  const form = {
    grant_type: 'refresh_token',
    refresh_token: refreshToken,
    client_id: config.PEXARO_GOOGLE_CLIENT_ID,
    client_secret: config.PEXARO_GOOGLE_CLIENT_SECRET,
  }
  const address = googleAddress('oauth2.googleapis.com/token')
  const { access_token } = await askGoogle<{ access_token: string }>(address, {
    method: 'POST',
    body: new URLSearchParams(form),
  })
  console.log('🔑 Novo token de acesso do Google obtido')
  return access_token
}

export const accessTo = (instance: InstanceSettings): Promise<string> =>
  getNewAccessToken(getCredentialsForLicenseEmail(instance)?.refreshToken ?? '')
