import * as v from 'valibot'
import type { GoogleAccount, InstanceSettings } from '../../../../shared/settings.ts'
import { config } from '../../../config.ts'
import type { RequestFailed } from '../../util/index.ts'
import { CalendarClosed } from '../calendar.ts'
import { askGoogle, googleAddress, isRefusal } from './requests.ts'
import { isConfigured } from './setup.ts'

/** The account whose calendar takes the bookings. */
export function getCredentialsForLicenseEmail(settings: InstanceSettings): GoogleAccount | undefined {
  const { CONTAS_GOOGLE, CONTA_GOOGLE_SELECIONADA } = settings
  const account = CONTAS_GOOGLE.find(({ email }) => email === CONTA_GOOGLE_SELECIONADA)
  if (!account) console.error('❌ Nenhuma conta Google corresponde ao e-mail selecionado:', CONTA_GOOGLE_SELECIONADA)
  return account
}

/** Has Google give tokens for what the owner has granted. */
export function askForTokens<Tokens>(
  grant: Record<string, string>,
  tokens: v.GenericSchema<unknown, Tokens>,
): Promise<Tokens> {
  const client = { client_id: config.PEXARO_GOOGLE_CLIENT_ID, client_secret: config.PEXARO_GOOGLE_CLIENT_SECRET }
  const body = new URLSearchParams({ ...grant, ...client })
  return askGoogle(googleAddress('oauth2.googleapis.com/token'), tokens, { method: 'POST', body })
}

async function getNewAccessToken(refresh_token: string): Promise<string> {
  const grant = { grant_type: 'refresh_token', refresh_token }
  const { access_token } = await askForTokens(grant, v.object({ access_token: v.string() }))
  console.log('🔑 Novo token de acesso do Google obtido')
  return access_token
}

/** Access ends when its owner takes it back, and by itself when it is not used for months. */
export async function hasAccess(refreshToken: string): Promise<boolean> {
  try {
    return Boolean(await getNewAccessToken(refreshToken))
  } catch (error) {
    if (isRefusal(error)) return false
    throw error
  }
}

/** For the requests of the calendar. */
export async function accessTo(settings: InstanceSettings): Promise<string> {
  if (!isConfigured()) throw new CalendarClosed('unknownToGoogle')
  const token = getCredentialsForLicenseEmail(settings)?.refreshToken
  if (!token) throw new CalendarClosed('noGoogleAccount')
  return withPermission(getNewAccessToken(token), () => true)
}

/** Waits for an answer. A refusal that is about the owner's permission closes the calendar until he gives it again. */
export async function withPermission<Answer>(
  request: Promise<Answer>,
  isMissing: (refusal: RequestFailed) => boolean,
): Promise<Answer> {
  try {
    return await request
  } catch (error) {
    if (!isRefusal(error) || !isMissing(error)) throw error
    console.error('❌ O Google não dá mais acesso à agenda:', error)
    throw new CalendarClosed('refusedByGoogle')
  }
}
