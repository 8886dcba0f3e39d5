import { createHash, randomBytes } from 'node:crypto'
import { afterAll, beforeEach, describe, expect, test, vi } from 'vitest'
import { consents, googleClient, startServices } from '../index.ts'
import type { EventDraft } from '../records.ts'

vi.useFakeTimers({ toFake: ['Date'] })
const { addresses, calendar, requests, close } = await startServices()
afterAll(close)
beforeEach(() => {
  vi.setSystemTime('2027-01-04T13:00:00Z')
  calendar.events = []
  calendar.fails = []
})

const client = { client_id: googleClient.id, client_secret: googleClient.secret }
const verifier = randomBytes(32).toString('base64url')
const scope = 'https://www.googleapis.com/auth/calendar.events.owned'
const consent = {
  client_id: client.client_id,
  response_type: 'code',
  redirect_uri: `${addresses.hooks}/google`,
  scope: `openid email ${scope}`,
  state: 'one',
  code_challenge: createHash('sha256').update(verifier).digest('base64url'),
  code_challenge_method: 'S256',
  access_type: 'offline',
  prompt: 'consent select_account',
}
const consentAddress = (changes: object = {}) =>
  `${addresses.google}/accounts.google.com/o/oauth2/v2/auth?${new URLSearchParams({ ...consent, ...changes })}`

interface Answer {
  status: number
  // biome-ignore lint/suspicious/noExplicitAny: every request has an answer of its own
  body: any
}
async function ask(path: string, { token = '', ...init }: RequestInit & { token?: string } = {}): Promise<Answer> {
  const response = await fetch(`${addresses.google}/${path}`, {
    headers: { authorization: `Bearer ${token}` },
    ...init,
  })
  const text = await response.text()
  return { status: response.status, body: text && JSON.parse(text) }
}
const tokens = (form: Record<string, string>) =>
  ask('oauth2.googleapis.com/token', { method: 'POST', body: new URLSearchParams({ ...client, ...form }) })

/** The query with which the browser comes back to the application. */
async function comesBack(choice: Parameters<typeof consents>[1], changes = {}) {
  await consents(consentAddress(changes), choice)
  return requests.at(-1)!.query
}
const exchange = (code = '', changes = {}) =>
  tokens({
    grant_type: 'authorization_code',
    code,
    code_verifier: verifier,
    redirect_uri: consent.redirect_uri,
    ...changes,
  })

const tokenOf = async (name = 'key-loja@example.com') =>
  (await tokens({ grant_type: 'refresh_token', refresh_token: name })).body.access_token as string
const events = 'www.googleapis.com/calendar/v3/calendars/primary/events'
const search = (token: string, query: Record<string, string>) =>
  ask(`${events}?${new URLSearchParams(query)}`, { token })
const insert = (token: string, event: object, query = '') =>
  ask(`${events}?${query}`, { token, method: 'POST', body: JSON.stringify(event) })

const at = (time: string) => ({ dateTime: `2027-01-05T${time}:00-03:00`, timeZone: 'America/Sao_Paulo' })
const haircut: EventDraft = { summary: 'Corte - 5511988887777', start: at('15:00'), end: at('15:30') }
const thatDay = { timeMin: '2027-01-05T15:00:00-03:00', timeMax: '2027-01-05T16:00:00-03:00', singleEvents: 'true' }

async function everyPage(token: string, query: Record<string, string>) {
  const pages: EventDraft[][] = []
  let pageToken = ''
  do {
    const { body } = await search(token, { ...query, ...(pageToken && { pageToken }) })
    pages.push(body.items)
    pageToken = body.nextPageToken
  } while (pageToken)
  return pages
}

describe('an account is linked', () => {
  test('and its tokens open its calendar, for an hour at a time', async () => {
    const { state, code, scope: granted } = await comesBack({ email: 'ana@example.com' })
    expect({ state, granted }).toEqual({ state: 'one', granted: expect.stringContaining(scope) })
    const { body } = await exchange(code)
    expect(body).toMatchObject({ token_type: 'Bearer', refresh_token: expect.any(String) })
    expect(JSON.parse(atob(body.id_token.split('.')[1])).email).toBe('ana@example.com')
    expect((await exchange(code)).body.error).toBe('invalid_grant')

    expect((await search(body.access_token, thatDay)).status).toBe(200)
    vi.setSystemTime('2027-01-04T14:00:00Z')
    expect((await search(body.access_token, thatDay)).status).toBe(401)
    expect((await search(await tokenOf(body.refresh_token), thatDay)).body.summary).toBe('ana@example.com')

    await ask('oauth2.googleapis.com/revoke', {
      method: 'POST',
      body: new URLSearchParams({ token: body.refresh_token }),
    })
    expect(await tokenOf(body.refresh_token)).toBeUndefined()
  })

  test('without its calendar when the box stays empty', async () => {
    const { code } = await comesBack({ email: 'ana@example.com', calendar: false })
    const { body } = await exchange(code)
    expect(body.scope).not.toContain('calendar')
    const answer = await search(body.access_token, thatDay)
    expect([answer.status, answer.body.error.errors[0].reason]).toEqual([403, 'insufficientPermissions'])
  })

  test('not at all when its owner refuses', async () => {
    expect(await comesBack({ email: 'ana@example.com', refuses: true })).toEqual({
      state: 'one',
      error: 'access_denied',
    })
  })

  test.for([
    ['no refresh token without asking for one', { access_type: 'online' }],
    ['no second refresh token without showing consent', { prompt: 'select_account' }],
  ] as const)('%s', async ([, changes]) => {
    await exchange((await comesBack({ email: 'bia@example.com' })).code)
    const { code } = await comesBack({ email: 'bia@example.com' }, changes)
    expect((await exchange(code)).body.refresh_token).toBeUndefined()
  })

  test.for([
    ['another way to prove the code', { code_challenge_method: 'plain' }, 'invalid_request'],
    ['another site', { redirect_uri: 'https://example.com/' }, 'redirect_uri_mismatch'],
    ['an unknown application', { client_id: 'somebody' }, 'invalid_client'],
    ['an unknown scope', { scope: 'everything' }, 'invalid_scope'],
  ] as const)('consent is not asked for %s', async ([, changes, error]) => {
    await expect(consents(consentAddress(changes), { email: 'ana@example.com' })).rejects.toThrow(error)
  })

  test.for([
    ['another verifier', { code_verifier: 'x'.repeat(43) }, 400, 'invalid_grant'],
    ['another address', { redirect_uri: addresses.hooks }, 400, 'invalid_grant'],
    ['no secret', { client_secret: '' }, 400, 'invalid_request'],
    ['a wrong secret', { client_secret: 'wrong' }, 401, 'invalid_client'],
  ] as const)('a code is worth nothing with %s', async ([, changes, status, error]) => {
    const { code } = await comesBack({ email: 'ana@example.com' })
    expect(await exchange(code, changes)).toMatchObject({ status, body: { error } })
  })
})

describe('the calendar', () => {
  test('keeps what it is given, until it is deleted', async () => {
    const token = await tokenOf()
    const { body: made } = await insert(token, haircut)
    expect(calendar.events).toMatchObject([{ ...haircut, id: made.id, status: 'confirmed' }])
    expect(made.start.dateTime).toBe('2027-01-05T18:00:00Z')
    const found = await everyPage(token, { q: '5511988887777', timeZone: 'America/Sao_Paulo' })
    expect(found).toMatchObject([[], [{ id: made.id, start: at('15:00') }]])
    expect(await everyPage(token, { q: '551198888777' })).toEqual([[], []])
    expect(await everyPage(await tokenOf('key-other'), { q: 'corte' })).toEqual([[], []])

    const event = `${events}/${made.id}`
    expect(await ask(event, { token, method: 'DELETE' })).toEqual({ status: 204, body: '' })
    expect(calendar.events).toEqual([])
    expect((await ask(event, { token })).body.status).toBe('cancelled')
    expect((await ask(event, { token, method: 'DELETE' })).status).toBe(410)
    expect((await insert(token, { ...haircut, id: made.id })).status).toBe(409)
  })

  test('lists an hour with all that stands in it, two at a time', async () => {
    const token = await tokenOf()
    calendar.events = [haircut, { summary: 'Antes', start: at('14:30'), end: at('15:00') }]
    const pages = await everyPage(token, { ...thatDay, orderBy: 'startTime' })
    expect(pages.map(page => page.map(({ summary }) => summary))).toEqual([
      [],
      ['Aniversário', 'Feira do bairro'],
      ['Reunião de condomínio', haircut.summary],
    ])
  })

  test('opens a video room after a while, for whoever asks for one', async () => {
    const token = await tokenOf()
    const conferenceSolutionKey = { type: 'hangoutsMeet' }
    const withRoom = { ...haircut, conferenceData: { createRequest: { requestId: 'a', conferenceSolutionKey } } }
    expect((await insert(token, withRoom)).body.conferenceData).toBeUndefined()
    const { body } = await insert(token, withRoom, 'conferenceDataVersion=1')
    const look = async () => (await ask(`${events}/${body.id}`, { token })).body.hangoutLink
    expect([body.hangoutLink, await look(), await look()]).toEqual([
      undefined,
      undefined,
      expect.stringMatching(/^https/),
    ])
  })

  const { start, end } = haircut
  test.for([
    ['a time without an offset', { start: { dateTime: '2027-01-05T15:00:00' }, end }, 'badRequest'],
    ['a day that does not exist', { start: { date: '2027-02-30' }, end: { date: '2027-03-03' } }, 'badRequest'],
    ['a day and a time', { start: { date: '2027-01-05' }, end }, 'invalid'],
    ['an end before the start', { start: end, end: start }, 'timeRangeEmpty'],
    ['a guest without an address', { start, end, attendees: [{ email: 'ana@example.com ' }] }, 'invalid'],
    ['an id with other letters', { start, end, id: 'pexaro-1' }, 'badRequest'],
    ['a field that it does not know', { start, end, title: 'Corte' }, 'badRequest'],
  ] as const)('refuses %s', async ([, event, reason]) => {
    const { status, body } = await insert(await tokenOf(), event)
    expect([status, body.error.errors[0].reason]).toEqual([400, reason])
    expect(calendar.events).toEqual([])
  })

  test.for([
    ['times without an offset', { timeMin: '2027-01-05T15:00:00' }, 'badRequest'],
    ['an empty range', { timeMin: thatDay.timeMax, timeMax: thatDay.timeMin }, 'timeRangeEmpty'],
    ['an order that needs single events', { singleEvents: 'false', orderBy: 'startTime' }, 'invalid'],
  ] as const)('does not search with %s', async ([, changes, reason]) => {
    const { status, body } = await search(await tokenOf(), { ...thatDay, ...changes })
    expect([status, body.error.errors[0].reason]).toEqual([400, reason])
  })
})

test('a service fails as it is told, and a lost answer does not undo what was done', async () => {
  const token = await tokenOf()
  calendar.fails = [
    { path: 'POST /www', times: 1 },
    { path: 'POST /www', status: 403, reason: 'quotaExceeded', times: 1 },
    { path: 'POST /www', status: 0, times: 1 },
  ]
  expect((await insert(token, haircut)).status).toBe(200)
  expect((await insert(token, haircut)).body.error.errors).toMatchObject([{ reason: 'quotaExceeded' }])
  await expect(insert(token, haircut)).rejects.toThrow()
  expect(calendar).toMatchObject({ events: [haircut, haircut], fails: [] })
})
