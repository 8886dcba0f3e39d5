/*
 * Keeps the state of a simulated Google sign-in: codes, access tokens and refresh tokens, in maps
 * private to one call of createAccounts. Control runs from consent, which stores a code, through
 * tokens, which trades it or a refresh token for an access token, to bearer, on which person and
 * calendarOf rest. The checks of queries, forms and the client are imported; the rules on
 * lifetime, single use and revocation are kept here.
 */
import { createHash, randomUUID } from 'node:crypto'
import { readBody } from '../schema.ts'
import { type Incoming, isValidKey, Refusal, type Reply } from '../service.ts'
import {
  CALENDAR,
  checkClient,
  checkConsent,
  consentForm,
  consentQuery,
  EMAIL,
  type Exchange,
  googleClient,
  redirect,
  revocation,
  scopesOf,
  tokenForm,
  wording,
} from './consent.ts'
import { consentPage } from './pages.ts'

const CODE_LASTS_MS = 10 * 60_000
const TOKEN_LASTS_S = 3599

/** What an account has allowed. */
interface Grant {
  email: string
  scopes: string[]
}

interface Code extends Grant {
  /**
   * Compared in exchange with the base64url SHA-256 of the verifier that the client sends along
   * with the code.
   */
  challenge: string
  redirect: string
  /** Without it there is no refresh token. */
  isOffline: boolean
  /**
   * In milliseconds since the epoch, counted from the time of the request that allowed the
   * consent.
   */
  ends: number
}

const invalidGrant = (message = 'Bad Request') => new Refusal({ message, code: 'invalid_grant' })

export function createAccounts() {
  const codes = new Map<string, Code>()
  const accessTokens = new Map<string, Grant & { ends: number }>()
  const refreshTokens = new Map<string, Grant & { isRevoked?: boolean }>()

  // A GET returns the page and stores nothing. The code is built from the query of the POST, so
  // that has to carry the parameters again.
  function consent(request: Incoming): Reply {
    if (request.path !== '/o/oauth2/v2/auth') throw new Refusal({ status: 404, message: 'Not Found' })
    const query = readBody(consentQuery, request.query, wording)
    checkConsent(query, request)
    if (request.method === 'GET') return { body: consentPage }
    const { email, calendar, answer } = readBody(consentForm, request.body, wording)
    if (answer !== 'allow') return redirect(query, { error: 'access_denied' })

    // Leaving the box unticked takes away only the calendar scopes; openid and the email are
    // granted all the same.
    const scopes = scopesOf(query).filter(scope => calendar || !CALENDAR.test(scope))
    // Known refresh tokens of the same email stand for an earlier consent. They rule out a new
    // refresh token unless the prompt asks for consent.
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

  function tokens(request: Incoming): Reply {
    const { method, path, headers, body } = request
    if (method !== 'POST') throw new Refusal({ status: 404, message: 'Not Found' })
    if (!headers['content-type']?.startsWith('application/x-www-form-urlencoded')) {
      throw new Refusal({ message: 'Missing required parameter: grant_type', code: 'invalid_request' })
    }
    if (path === '/revoke') return revoke(readBody(revocation, body, wording).token)
    if (path !== '/token') throw new Refusal({ status: 404, message: 'Not Found' })
    const form = readBody(tokenForm, body, wording)
    checkClient(form)
    // A refresh passes false, so the answer has a new access token and no new refresh token; the
    // client goes on with the one it has.
    if (form.grant_type === 'refresh_token') return { body: issue(refresh(form), false, +request.at) }
    const code = exchange(form, request)
    return { body: issue(code, code.isOffline, +request.at) }
  }

  // Lookup and deletion come before the checks, which limits a code to one attempt, successful or
  // not. A wrong verifier, another redirect address and a late request all get the same
  // invalid_grant, so the answer does not tell which it was.
  function exchange({ code, code_verifier, redirect_uri }: Exchange, { at }: Incoming): Code {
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
    // Entries are made on first use and never removed. If revoke deleted them instead of marking
    // them, the next lookup would register the token afresh as valid.
    if (!refreshTokens.has(refreshToken) && isValidKey(refreshToken)) {
      const [, name] = /^key-?([^/]*)/.exec(refreshToken)!
      const email = name?.includes('@') ? name : `${name || 'loja'}@example.com`
      refreshTokens.set(refreshToken, { email, scopes: [EMAIL, 'https://www.googleapis.com/auth/calendar.events'] })
    }
    return refreshTokens.get(refreshToken)
  }

  function issue({ email, scopes }: Grant, isOffline: boolean, now: number): object {
    const accessToken = `ya29.${randomUUID()}`
    accessTokens.set(accessToken, { email, scopes, ends: now + TOKEN_LASTS_S * 1000 })
    const refreshToken = isOffline ? `key-${email}/${randomUUID()}` : undefined
    if (refreshToken) refreshTokens.set(refreshToken, { email, scopes })
    // The scopes come back in the reverse of the order they were granted in, so a client has to
    // compare them as a set, not as a string.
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
    // Access tokens are tried first, then refresh tokens. One that was already revoked still leads
    // to its account, so revoking it twice succeeds.
    const { email } = accessTokens.get(token) ?? grantOf(token) ?? {}
    if (!email) throw new Refusal({ message: 'Token expired or revoked', code: 'invalid_token' })
    for (const grant of refreshTokens.values()) if (grant.email === email) grant.isRevoked = true
    // Deleting from a Map while iterating over it is well defined in JavaScript; the entries that
    // remain are still visited.
    for (const [token, grant] of accessTokens) if (grant.email === email) accessTokens.delete(token)
    return { body: {} }
  }

  function bearer({ headers, at }: Incoming): Grant {
    const [, token = ''] = /^Bearer (\S+)$/.exec(headers.authorization ?? '') ?? []
    const grant = accessTokens.get(token)
    // The token is valid strictly before its end. Expired entries are not removed here, only
    // refused.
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

/**
 * Hashing makes the sub stable for an email without storing it; userinfo and the ID token share
 * this function and so agree on it.
 */
const personOf = ({ email, scopes }: Grant) => ({
  sub: createHash('sha256').update(email).digest('hex').replace(/\D/g, '').slice(0, 21),
  ...(scopes.includes(EMAIL) && { email, email_verified: true }),
})

const idToken = (grant: Grant) =>
  [{ alg: 'RS256', typ: 'JWT' }, { iss: 'https://accounts.google.com', aud: googleClient.id, ...personOf(grant) }, {}]
    .map(part => Buffer.from(JSON.stringify(part)).toString('base64url'))
    .join('.')
