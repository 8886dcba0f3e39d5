import * as v from 'valibot'
import type { InstanceSettings } from '../../../../shared/settings.ts'
import { config } from '../../../config.ts'
import { isRefusal, type RequestFailed } from '../../util/index.ts'
import { CalendarClosed } from '../calendar.ts'
import { askGoogle, googleAddress } from './requests.ts'
import { isConfigured } from './setup.ts'

/** The token that lets the application into the calendar that takes the bookings. */
function refreshTokenOf({ CONTAS_GOOGLE, CONTA_GOOGLE_SELECIONADA }: InstanceSettings): string {
  if (!isConfigured()) throw new CalendarClosed('Este Pexaro ainda não está registrado no Google')
  const account = CONTAS_GOOGLE.find(({ email }) => email === CONTA_GOOGLE_SELECIONADA)
  if (account?.refreshToken) return account.refreshToken
  throw new CalendarClosed(`Vincule uma conta Google em "Agendamento". Conta selecionada: ${CONTA_GOOGLE_SELECIONADA}`)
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

export const accessTo = async (settings: InstanceSettings): Promise<string> =>
  withPermission(getNewAccessToken(refreshTokenOf(settings)), () => true)

/** Waits for an answer. A refusal that is about the owner's permission closes the calendar until he gives it again. */
export async function withPermission<Answer>(
  request: Promise<Answer>,
  isMissing: (refusal: RequestFailed) => boolean,
): Promise<Answer> {
  try {
    return await request
  } catch (error) {
    if (!isRefusal(error) || !isMissing(error)) throw error
    throw new CalendarClosed(`Vincule a conta Google de novo em "Agendamento". ${error.message}`)
  }
}
