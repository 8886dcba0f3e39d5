import * as v from 'valibot'
import type { Wording } from '../schema.ts'
import { type Incoming, Refusal, type Reply } from '../service.ts'

/** The desktop client that the application is registered as. */
export const googleClient = { id: 'pexaro.apps.googleusercontent.com', secret: 'secret-of-this-world' }

export const EMAIL = 'https://www.googleapis.com/auth/userinfo.email'
export const CALENDAR = /^https:\/\/www\.googleapis\.com\/auth\/calendar(\.events(\.owned)?)?$/

const text = v.string()

export const wording: Wording = {
  missing: field => ({ message: `Missing required parameter: ${field}`, code: 'invalid_request' }),
  unknown: field => ({ message: `Unknown parameter: ${field}`, code: 'invalid_request' }),
  wrongType: field => ({ message: `Invalid parameter: ${field}`, code: 'invalid_request' }),
}

export const consentQuery = v.strictObject({
  client_id: text,
  response_type: v.literal('code'),
  redirect_uri: text,
  scope: text,
  state: v.optional(text),
  code_challenge: v.pipe(text, v.regex(/^[\w-]{43}$/, 'Invalid code challenge.')),
  code_challenge_method: v.literal('S256'),
  access_type: v.optional(v.picklist(['online', 'offline'])),
  prompt: v.optional(v.pipe(text, v.regex(/^(none|(consent|select_account)( (consent|select_account))?)$/))),
  login_hint: v.optional(text),
  include_granted_scopes: v.optional(v.picklist(['true', 'false'])),
})
type ConsentQuery = v.InferOutput<typeof consentQuery>

export const consentForm = v.object({ email: v.optional(text, ''), calendar: v.optional(text), answer: text })

const client = { client_id: text, client_secret: v.optional(text) }
export const tokenForm = v.variant('grant_type', [
  v.strictObject({
    grant_type: v.literal('authorization_code'),
    code: text,
    code_verifier: v.pipe(text, v.regex(/^[\w.~-]{43,128}$/, 'Invalid code verifier.')),
    redirect_uri: text,
    ...client,
  }),
  v.strictObject({ grant_type: v.literal('refresh_token'), refresh_token: text, ...client }),
])
type TokenForm = v.InferOutput<typeof tokenForm>
export type Exchange = Extract<TokenForm, { code: string }>

export const revocation = v.strictObject({ token: text })

/** The scopes that a request names, in the words of the token service. */
export const scopesOf = ({ scope }: ConsentQuery) => scope.split(' ').map(name => (name === 'email' ? EMAIL : name))

export function checkConsent(query: ConsentQuery, { headers }: Incoming): void {
  const { client_id, redirect_uri } = query
  const isEmbedded = /^(iframe|embed|object)$/.test(String(headers['sec-fetch-dest']))
  if (isEmbedded || /Electron|; wv\)/.test(headers['user-agent'] ?? '')) {
    throw new Refusal({ status: 403, message: 'This browser or app may not be secure.', code: 'disallowed_useragent' })
  }
  if (client_id !== googleClient.id) {
    throw new Refusal({ status: 401, message: 'The OAuth client was not found.', code: 'invalid_client' })
  }
  if (!/^http:\/\/(127\.0\.0\.1|\[::1\]|localhost):\d+(\/[^?#]*)?$/.test(redirect_uri)) {
    throw new Refusal({ message: `redirect_uri=${redirect_uri}`, code: 'redirect_uri_mismatch' })
  }
  const unknown = scopesOf(query).find(scope => !['openid', EMAIL].includes(scope) && !CALENDAR.test(scope))
  if (unknown !== undefined) throw new Refusal({ message: `Invalid scope: ${unknown}`, code: 'invalid_scope' })
}

export function redirect({ redirect_uri, state }: ConsentQuery, answer: Record<string, string>): Reply {
  const query = new URLSearchParams({ ...(state !== undefined && { state }), ...answer })
  return { status: 303, headers: { location: `${redirect_uri}?${query}` } }
}

export function checkClient({ client_id, client_secret }: TokenForm): void {
  if (!client_secret) throw new Refusal({ message: 'client_secret is missing.', code: 'invalid_request' })
  if (client_id === googleClient.id && client_secret === googleClient.secret) return
  const message = client_id === googleClient.id ? 'Unauthorized' : 'The OAuth client was not found.'
  throw new Refusal({ status: 401, message, code: 'invalid_client' })
}
