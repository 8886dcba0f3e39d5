import { expect, test, vi } from 'vitest'
import type { World } from '../../../../simulator/index.ts'
import { createWorld, until } from '../../../../simulator/testing.ts'

const ana = 'ana@example.com'
const rui = 'rui@example.com'
const linked = (email: string) => ({ email, acessToken: 'token', refreshToken: `key-${email}` })

/** The owner opens the page of the accounts. Nobody has a screen here, so the terminal says where it is. */
async function openPage({ window }: World): Promise<string> {
  const print = vi.mocked(process.stdout.write)
  print.mockClear()
  window.send('open-url-google', 'default')
  return until(() => /http\S+/.exec(String(print.mock.lastCall))?.[0] ?? '')
}

/** The address to which the page's button leads. */
async function toGoogle(page: string): Promise<string> {
  const { headers } = await fetch(`${page}?google`, { redirect: 'manual' })
  return headers.get('location')!
}

const removes = (page: string, email: string) => fetch(page, { method: 'POST', body: new URLSearchParams({ email }) })

/** The accounts, the one that takes the bookings first. */
async function accounts(instanceId = 'default'): Promise<string[]> {
  const { settings } = await import('../../../state.ts')
  const { CONTAS_GOOGLE, CONTA_GOOGLE_SELECIONADA: selected } = settings.get(instanceId)!
  return [selected, ...CONTAS_GOOGLE.map(({ email }) => email).filter(email => email !== selected)]
}

test('the first account that the owner links takes the bookings, and goes on when others come', async () => {
  const world = await createWorld({ paired: false })
  const page = await openPage(world)
  for (const email of [ana, rui, ana]) {
    const next = await world.consents(await toGoogle(page), { email })
    expect(await next.text()).toContain('Conta vinculada')
  }
  expect(await accounts()).toEqual([ana, rui])
  const { settings } = await import('../../../state.ts')
  const { GOOGLE_REFRESH_TOKEN, CONTAS_GOOGLE } = settings.get('default')!
  expect(GOOGLE_REFRESH_TOKEN).toBe(CONTAS_GOOGLE.find(({ email }) => email === ana)?.refreshToken)
})

test.each([
  ['faltou liberar a agenda', { calendar: false }, 200],
  ['a autorização foi cancelada', { refuses: true }, 200],
  ['o Google não respondeu como devia', {}, 400],
])('an account that cannot be used is not linked, and the owner reads why: %s', async (reason, choice, status) => {
  const world = await createWorld({ paired: false })
  const consent = await toGoogle(await openPage(world))
  world.calendar.fails = status === 200 ? [] : [{ path: '/token', status }]
  const next = await world.consents(consent, { email: ana, ...choice })
  expect(await next.text()).toContain(reason)
  expect(await accounts()).toEqual([''])
})

test('only who comes from the page links an account, once, and the page ends after an hour', async () => {
  const world = await createWorld({ paired: false })
  const page = await openPage(world)
  const { url } = await world.consents(await toGoogle(page), { email: ana })
  const { origin } = new URL(url)
  const ended = 'Esta página expirou'
  const consent = new URL(await toGoogle(page))
  const state = consent.searchParams.get('state')
  await fetch(`${origin}/google?state=${state}&error=access_denied`)
  for (const address of [`/google?state=${state}&code=4/0A`, '/google?code=4/0A', '/verificar-usuario/0']) {
    expect(await (await fetch(origin + address)).text()).toContain(ended)
  }
  await world.passes('1h')
  expect(await (await removes(page, ana)).text()).toContain(ended)
  expect(await accounts()).toEqual([ana])
})

test('an account that is removed loses its access, unless another shop of the owner still uses it', async () => {
  const CONTAS_GOOGLE = [linked(ana), linked(rui)]
  const world = await createWorld({ paired: false, settings: { CONTAS_GOOGLE, CONTA_GOOGLE_SELECIONADA: ana } })
  await world.saveSettings({ CONTAS_GOOGLE: [linked(ana)] }, 'filial')
  const page = await openPage(world)
  expect(await (await removes(page, ana)).text()).toContain('Conta removida')
  expect(await accounts()).toEqual([rui])
  await removes(page, rui)
  expect(await accounts()).toEqual([''])
  const revoked = world.services.requests.filter(({ path }) => path.endsWith('/revoke'))
  expect(revoked.map(({ body }) => body)).toEqual([{ token: `key-${rui}` }])
})
