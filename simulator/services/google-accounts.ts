/*
 * Plays Google's OAuth 2.0 server for a desktop application. An answered consent form becomes a
 * one-time code, the code or a refresh token becomes an access token, and that token then opens
 * the person's data or names the calendar's account. Each call of createAccounts has maps of its
 * own, and expiry is measured against the time in each request, not a clock read here. Broken
 * rules end in a Refusal, while a user who declines is sent back by redirect with an error. The
 * consents function plays the browser's side of the same page.
 */
import { createHash, randomUUID } from 'node:crypto'
import * as v from 'valibot'
import { consentPage } from './google-pages.ts'
import { readBody, type Wording } from './schema.ts'
import { type Incoming, isValidKey, Refusal, type Reply } from './service.ts'

/** The desktop client that the application is registered as. */
export const googleClient = { id: 'pexaro.apps.googleusercontent.com', secret: 'GOCSPX-of-this-world' }

const EMAIL = 'https://www.googleapis.com/auth/userinfo.email'
/**
 * Fits the full calendar scope, calendar.events and calendar.events.owned. Another one, such as
 * calendar.readonly, does not fit, and checkConsent refuses it as unknown.
 */
const CALENDAR = /^https:\/\/www\.googleapis\.com\/auth\/calendar(\.events(\.owned)?)?$/
const CODE_LASTS_MS = 10 * 60_000
const TOKEN_LASTS_S = 3599

/** What an account has allowed. */
interface Grant {
  email: string
  scopes: string[]
}

interface Code extends Grant {
  challenge: string
  redirect: string
  /** Without it there is no refresh token. */
  isOffline: boolean
  ends: number
}

const text = v.string()
const wording: Wording = {
  missing: field => ({ message: `Missing required parameter: ${field}`, code: 'invalid_request' }),
  unknown: field => ({ message: `Unknown parameter: ${field}`, code: 'invalid_request' }),
  wrongType: field => ({ message: `Invalid parameter: ${field}`, code: 'invalid_request' }),
}
/**
 * Strict, so an unknown parameter is refused rather than ignored. A SHA-256 digest has 32 bytes,
 * which makes 43 base64url characters without padding; hence the pattern for the challenge.
 */
const consentQuery = v.strictObject({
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

/**
 * Not strict, so further fields are dropped. Browsers leave an unticked checkbox out of a form, so
 * an absent calendar means that it was not allowed.
 */
const consentForm = v.object({ email: v.optional(text, ''), calendar: v.optional(text), answer: text })
/**
 * The secret is optional here so that checkClient can answer its absence with a message of its
 * own.
 */
const client = { client_id: text, client_secret: v.optional(text) }
const tokenForm = v.variant('grant_type', [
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
type Exchange = Extract<TokenForm, { code: string }>

const invalidGrant = (message = 'Bad Request') => new Refusal({ message, code: 'invalid_grant' })

export function createAccounts() {
  const codes = new Map<string, Code>()
  const accessTokens = new Map<string, Grant & { ends: number }>()
  const refreshTokens = new Map<string, Grant & { isRevoked?: boolean }>()

  // The query is checked on GET and again on POST, because nothing is remembered between the two:
  // the form has to be posted to the address that still carries the parameters.
  function consent(request: Incoming): Reply {
    if (request.path !== '/o/oauth2/v2/auth') throw new Refusal({ status: 404, message: 'Not Found' })
    const query = readBody(consentQuery, request.query, wording)
    checkConsent(query, request)
    if (request.method === 'GET') return { body: consentPage }
    const { email, calendar, answer } = readBody(consentForm, request.body, wording)
    if (answer !== 'allow') return redirect(query, { error: 'access_denied' })

    const scopes = scopesOf(query).filter(scope => calendar || !CALENDAR.test(scope))
    // Decides whether offline access brings a refresh token: yes on a prompt with consent, or when
    // no refresh token is known for this email. A second sign-in without that prompt gets a code
    // whose isOffline is false.
    const isShown =
      query.prompt?.includes('consent') || ![...refreshTokens.values()].some(grant => grant.email === email)
    const code = `4/0A${randomUUID()}`
    codes.set(code, {
      email,
      scopes,
      challenge: query.code_challenge,
      redirect: query.redirect_uri,
      isOffline: query.access_type === 'offline' && isShown,
      ends: +request.at + CODE_LASTS_MS,
    })
    return redirect(query, { iss: 'https://accounts.google.com', code, scope: scopes.join(' '), authuser: '0' })
  }

  // Serves /token and /revoke, both as form posts. The client is checked before the code is looked
  // up, so a wrong secret does not use the code up.
  function tokens(request: Incoming): Reply {
    const { method, path, headers, body } = request
    if (method !== 'POST') throw new Refusal({ status: 404, message: 'Not Found' })
    if (!headers['content-type']?.startsWith('application/x-www-form-urlencoded')) {
      throw new Refusal({ message: 'Missing required parameter: grant_type', code: 'invalid_request' })
    }
    if (path === '/revoke') return revoke(readBody(v.strictObject({ token: text }), body, wording).token)
    if (path !== '/token') throw new Refusal({ status: 404, message: 'Not Found' })
    const form = readBody(tokenForm, body, wording)
    checkClient(form)
    if (form.grant_type === 'refresh_token') return { body: issue(refresh(form), false, +request.at) }
    const code = exchange(form, request)
    return { body: issue(code, code.isOffline, +request.at) }
  }

  // The code is deleted before it is checked, so it works once at most and a failed attempt uses
  // it up as well. The verifier's hash has to equal the challenge from the consent, and the
  // redirect address has to be the same. The end itself is too late: a code made at 12:00 fails at
  // 12:10 exactly.
  function exchange({ code, code_verifier, redirect_uri }: Exchange, { at }: Incoming): Code {
    // Codes contain a slash, so %2F shows that the client passed the code on while it was still
    // encoded. This is refused before the lookup, and the real code stays usable.
    if (/%2f/i.test(code)) throw invalidGrant('Malformed auth code.')
    const known = codes.get(code)
    codes.delete(code)
    const challenge = createHash('sha256').update(code_verifier).digest('base64url')
    const fits = known && known.challenge === challenge && known.redirect === redirect_uri && known.ends > +at
    if (!fits) throw invalidGrant()
    return known
  }

  function refresh({ refresh_token }: { refresh_token: string }): Grant {
    const grant = grantOf(refresh_token)
    if (!grant || grant.isRevoked) throw invalidGrant('Token has been expired or revoked.')
    return { email: grant.email, scopes: grant.scopes }
  }

  /** Tokens that begin with "key" are valid, as keys are, also those that were issued before this world began. */
  function grantOf(refreshToken: string) {
    // A token seen for the first time is registered, so that revoke has something to mark. A
    // revoked one stays in the map, which keeps this branch from making it valid again.
    if (!refreshTokens.has(refreshToken) && isValidKey(refreshToken)) {
      const [, name] = /^key-?([^/]*)/.exec(refreshToken)!
      const email = name?.includes('@') ? name : `${name || 'loja'}@example.com`
      refreshTokens.set(refreshToken, { email, scopes: [EMAIL, 'https://www.googleapis.com/auth/calendar.events'] })
    }
    return refreshTokens.get(refreshToken)
  }

  // The email is written into the refresh token, so grantOf can find the account from the token
  // alone even where it was never issued. Fields left undefined drop out when the body is written
  // as JSON.
  function issue({ email, scopes }: Grant, isOffline: boolean, now: number): object {
    const accessToken = `ya29.${randomUUID()}`
    accessTokens.set(accessToken, { email, scopes, ends: now + TOKEN_LASTS_S * 1000 })
    const refreshToken = isOffline ? `key-${email}/${randomUUID()}` : undefined
    if (refreshToken) refreshTokens.set(refreshToken, { email, scopes })
    return {
      access_token: accessToken,
      expires_in: TOKEN_LASTS_S,
      refresh_token: refreshToken,
      scope: scopes.toReversed().join(' '),
      token_type: 'Bearer',
      id_token: scopes.includes('openid') ? idToken({ email, scopes }) : undefined,
    }
  }

  /** Ends all tokens of the account, whichever was given. */
  function revoke(token: string): Reply {
    const { email } = accessTokens.get(token) ?? grantOf(token) ?? {}
    if (!email) throw new Refusal({ message: 'Token expired or revoked', code: 'invalid_token' })
    for (const grant of refreshTokens.values()) if (grant.email === email) grant.isRevoked = true
    for (const [token, grant] of accessTokens) if (grant.email === email) accessTokens.delete(token)
    return { body: {} }
  }

  function bearer({ headers, at }: Incoming): Grant {
    const [, token = ''] = /^Bearer (\S+)$/.exec(headers.authorization ?? '') ?? []
    const grant = accessTokens.get(token)
    // An absent header becomes an empty token, which no entry has. A token issued at t is refused
    // from t + 3,599,000 ms on.
    if (!grant || grant.ends <= +at) throw new Refusal({ status: 401, message: 'Invalid Credentials' })
    return grant
  }

  return {
    consent,
    tokens,
    /** Tells who holds the access token. */
    person(request: Incoming): Reply {
      if (request.path !== '/v1/userinfo') throw new Refusal({ status: 404, message: 'Not Found' })
      return { body: personOf(bearer(request)) }
    },
    /** The account whose calendar a request may read and write. */
    calendarOf(request: Incoming): string {
      const { email, scopes } = bearer(request)
      if (scopes.some(scope => CALENDAR.test(scope))) return email
      const message = 'Request had insufficient authentication scopes.'
      throw new Refusal({ status: 403, message, code: 'insufficientPermissions' })
    },
  }
}

/** In the words of the token service, which are not always those of the request. */
const scopesOf = ({ scope }: ConsentQuery) => scope.split(' ').map(name => (name === 'email' ? EMAIL : name))

function checkConsent(query: ConsentQuery, { headers }: Incoming): void {
  const { client_id, redirect_uri } = query
  const isEmbedded = /^(iframe|embed|object)$/.test(String(headers['sec-fetch-dest']))
  if (isEmbedded || /Electron|; wv\)/.test(headers['user-agent'] ?? '')) {
    throw new Refusal({ status: 403, message: 'This browser or app may not be secure.', code: 'disallowed_useragent' })
  }
  if (client_id !== googleClient.id) {
    throw new Refusal({ status: 401, message: 'The OAuth client was not found.', code: 'invalid_client' })
  }
  // Fits loopback hosts with an explicit port and no query or fragment. The last matters to
  // redirect, which appends a question mark and its parameters without looking.
  if (!/^http:\/\/(127\.0\.0\.1|\[::1\]|localhost):\d+(\/[^?#]*)?$/.test(redirect_uri)) {
    throw new Refusal({ message: `redirect_uri=${redirect_uri}`, code: 'redirect_uri_mismatch' })
  }
  const unknown = scopesOf(query).find(scope => !['openid', EMAIL].includes(scope) && !CALENDAR.test(scope))
  // Two spaces in a row give an empty scope, which has to be refused too; a test for truthiness
  // would let it pass.
  if (unknown !== undefined) throw new Refusal({ message: `Invalid scope: ${unknown}`, code: 'invalid_scope' })
}

/**
 * Status 303 makes the browser go on with GET after the posted form. The state is returned as it
 * came, even if empty, and left out if the request had none.
 */
function redirect({ redirect_uri, state }: ConsentQuery, answer: Record<string, string>): Reply {
  const query = new URLSearchParams({ ...(state !== undefined && { state }), ...answer })
  return { status: 303, headers: { location: `${redirect_uri}?${query}` } }
}

function checkClient({ client_id, client_secret }: TokenForm): void {
  if (!client_secret) throw new Refusal({ message: 'client_secret is missing.', code: 'invalid_request' })
  if (client_id === googleClient.id && client_secret === googleClient.secret) return
  const message = client_id === googleClient.id ? 'Unauthorized' : 'The OAuth client was not found.'
  throw new Refusal({ status: 401, message, code: 'invalid_client' })
}

/**
 * The sub depends on the email alone, so an account keeps it from run to run: the decimal digits
 * of the hex digest, cut to 21. The email is told only if its scope was granted.
 */
const personOf = ({ email, scopes }: Grant) => ({
  sub: createHash('sha256').update(email).digest('hex').replace(/\D/g, '').slice(0, 21),
  ...(scopes.includes(EMAIL) && { email, email_verified: true }),
})

/**
 * Header, claims and an empty object, each as base64url JSON: the three-part shape of a JWT, with
 * {} encoded in the place of the signature.
 */
const idToken = (grant: Grant) =>
  [{ alg: 'RS256', typ: 'JWT' }, { iss: 'https://accounts.google.com', aud: googleClient.id, ...personOf(grant) }, {}]
    .map(part => Buffer.from(JSON.stringify(part)).toString('base64url'))
    .join('.')

/** What somebody does on the consent page. */
export interface Choice {
  email: string
  /** Whether the calendar's box is ticked; it is, unless this is false. */
  calendar?: boolean
  /** Leaves by the other button. */
  refuses?: boolean
}

/** Opens the consent page as a browser does and answers it; resolves to the page that comes after it. */
export async function consents(address: string, { email, calendar = true, refuses }: Choice): Promise<Response> {
  const page = await fetch(address)
  if (!page.ok) throw new Error(`Google does not ask: ${await page.text()}`)
  const form = { email, answer: refuses ? 'deny' : 'allow', ...(calendar && { calendar: 'on' }) }
  // The same address is used again because it holds the query. By default fetch follows the 303,
  // so on success the response is what the application's redirect address answers.
  return fetch(address, { method: 'POST', body: new URLSearchParams(form) })
}
