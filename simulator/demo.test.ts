/*
 * Starts the demo as a process of its own and uses it as another program would, over HTTP, looking
 * at its folder only to see that settings reach the disk. beforeAll learns the address from what
 * the demo prints, and the helpers below send every request there. All tests share this one
 * process, so time that has passed, settings and pairings carry over from one test to the next.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { ChatMessage, State } from './demo/answers.ts'
import type { World } from './index.ts'

/**
 * A folder given with --home is not removed by the demo itself, so afterAll does it.
 */
const home = mkdtempSync(join(tmpdir(), 'pexaro-'))
/**
 * Port 0 asks for any free port, which is why the address has to be read from the output. The page
 * URL travels through the demo to the application, and the first test looks for it in the window's
 * address.
 */
const demo = spawn(process.execPath, ['simulator/demo.ts', '--headless', '--port', '0', '--home', home], {
  stdio: ['ignore', 'pipe', 'ignore'],
  env: { ...process.env, PEXARO_PAGE_URL: 'http://localhost:5173' },
})
let address = ''

beforeAll(async () => {
  let printed = ''
  // Leaving the loop would normally destroy the stream; destroyOnReturn keeps the pipe open, so
  // that the demo can go on writing to it.
  for await (const text of demo.stdout.setEncoding('utf8').iterator({ destroyOnReturn: false })) {
    printed += text
    // Output comes in pieces of any size, so the pattern is tried on all the text so far. It
    // matches only once "/api/state" is complete, hence the address before it is never cut short.
    address = /(\S+)\/api\/state/.exec(printed)?.[1] ?? ''
    // Once nobody reads the pipe, resume discards what still comes; otherwise its buffer could
    // fill up and hold the demo back.
    if (address) return demo.stdout.resume()
  }
})

afterAll(async () => {
  demo.kill()
  // The folder may go only after the process has ended, as the application could still be writing
  // there. A process that a signal kills outright has null as its code, so the 0 expected below
  // means that the demo handles the signal and ends in order.
  const [code] = await once(demo, 'exit')
  rmSync(home, { recursive: true })
  expect(code).toBe(0)
})

/**
 * The type is only asserted: a refusal would come back as T too, with its error in place of the
 * expected fields.
 */
const get = async <T>(path: string) => (await (await fetch(address + path)).json()) as T
const state = () => get<State>('/api/state')
const post = (path: string, body: object) => fetch(address + path, { method: 'POST', body: JSON.stringify(body) })

async function does(path: string, body: object): Promise<{ id?: string }> {
  const response = await post(path, body)
  const answer = (await response.json()) as { id?: string }
  // The answer serves as the message of the assertion, so a failing test shows the reason that the
  // demo gave.
  expect(response.status, JSON.stringify(answer)).toBe(200)
  return answer
}

test('another program runs a shop and its customers over the demo', async () => {
  const instance = 'default'
  const before = await state()
  expect(before.instances).toEqual({ default: { status: 'close', qr: null } })
  // The window's address is the page's URL, then "/#", then the address of the application itself;
  // the two halves are checked separately.
  const [page, application] = before.window.split('/#')
  expect(page).toBe('http://localhost:5173')
  expect(await (await fetch(application!)).text()).toContain('<div id="root">')

  await does('/api/pair', { instance, number: '5511999990000' })
  expect((await state()).instances.default).toEqual({ status: 'open', qr: null })

  const ana = { instance, from: '5511988887777', name: 'Ana' }
  const file = { name: 'lista.pdf', mimetype: 'application/pdf', base64: 'bGlzdGE=' }
  const { id } = await does('/api/messages', { ...ana, text: 'Oi' })
  await does('/api/messages', { ...ana, file, caption: 'A lista' })
  await does('/api/messages', { ...ana, voice: 'Quanto custa?' })
  // From here on the customer's number is hidden from the account, yet the later messages must
  // land in the same chat. The quantity of 2 is what the expected caption "2 itens" counts.
  await does('/api/messages', { ...ana, order: [{ name: 'Bolo', price: 45, quantity: 2 }], hidden: true })
  await does('/api/messages', { ...ana, text: 'Já respondo', fromMe: true })
  await does('/api/messages', { ...ana, product: { name: 'Bolo', price: 45 }, fromMe: true })
  await does('/api/messages', { ...ana, text: 'E este?', quotes: id })
  const chat = await get<ChatMessage[]>(`/api/messages?instance=${instance}&chat=${ana.from}`)
  // Arrays must match in length as well, so these seven messages are the whole chat and the
  // application has added none.
  expect(chat).toMatchObject([
    { id, from: 'customer', kind: 'text', text: 'Oi' },
    { from: 'customer', kind: 'document', caption: 'A lista', fileName: file.name, base64: file.base64 },
    { from: 'customer', kind: 'voice', mimetype: expect.stringContaining('audio/ogg') },
    { from: 'customer', kind: 'order', caption: '2 itens' },
    { from: 'owner', kind: 'text', text: 'Já respondo' },
    { from: 'owner', kind: 'product', caption: 'Bolo' },
    { from: 'customer', kind: 'text', text: 'E este?', quotes: id },
  ])

  await does('/api/settings', { instance, changes: { AI_SELECTED: 'GROK' } })
  expect(JSON.parse(readFileSync(join(home, 'pexa-gpt-auth/settings.json'), 'utf8')).AI_SELECTED).toBe('GROK')

  // The scripted 503 is meant for the hooks service alone, and the next request, sent straight to
  // that address, receives it.
  await does('/api/models', { answers: [{ service: 'hooks', status: 503 }] })
  expect((await fetch(before.hooks, { method: 'POST', body: '{"event":"test"}' })).status).toBe(503)
  const requests = await get<{ service: string }[]>('/api/requests')
  expect(requests.filter(({ service }) => service === 'hooks')).toMatchObject([
    { method: 'POST', body: { event: 'test' } },
  ])

  await does('/api/limits', { strangersPerDay: 15 })
  // The ban closes the session at once. The 24 hours that pass below outlast it, and the account
  // is open again without a new pairing.
  await does('/api/drop', { instance, code: 402, ban: { code: 101, expire: 3600 } })
  expect((await state()).instances.default!.status).toBe('close')
  await does('/api/clock', { advance: '24h' })
  const after = await state()
  expect(after.instances.default!.status).toBe('open')
  // 24 hours are 24 × 3600 × 1000 = 86,400,000 ms; the check says "at least" because time may also
  // pass between the two readings.
  expect(Date.parse(after.now) - Date.parse(before.now)).toBeGreaterThanOrEqual(86_400_000)

  await does('/api/unlink', { instance })
  await does('/api/clock', { advance: 5000 })
  expect((await state()).instances.default!.qr).toBeTruthy()
  // Leaves the account paired again for the tests that follow.
  await does('/api/pair', { instance, number: '5511999990000' })
})

test('a second shop has keys for its engines from the start', async () => {
  const instance = 'filial'
  // Saving settings is enough to create the instance: the state lists it as closed before any
  // phone has been paired.
  await does('/api/settings', { instance, changes: { AI_SELECTED: 'GEMINI' } })
  expect((await state()).instances[instance]).toEqual({ status: 'close', qr: null })
  // Signs and spaces are stripped before the number is checked, which leaves 5521999990000.
  await does('/api/pair', { instance, number: '+55 (21) 99999-0000' })
  await does('/api/messages', { instance, from: '5511988887777', text: 'Bom dia' })
  await does('/api/clock', { advance: '1m' })
  const chat = await get<ChatMessage[]>(`/api/messages?instance=${instance}&chat=5511988887777`)
  // Exact equality fixes the number of messages too: the minute that passed must bring these two
  // replies and no third.
  expect(chat.map(({ from, text }) => [from, text])).toEqual([
    ['customer', 'Bom dia'],
    ['app', 'Olá!'],
    ['app', 'Como posso ajudar?'],
  ])
})

test('what the services hold can be read and put in place', async () => {
  // at('10:00') gives 2030-01-07T10:00:00-03:00, with the offset written out so that the machine's
  // time zone does not matter.
  const at = (time: string) => ({ dateTime: `2030-01-07T${time}:00-03:00` })
  const event = { summary: 'Corte', start: at('10:00'), end: at('11:00') }
  const fails = [{ path: 'events', status: 503, times: 1 }]
  const payments = [{ id: 'pay_7', customer: 'cus_1', value: 10, dueDate: '2030-01-07' }]
  await does('/api/world', {
    calendar: { events: [event], fails },
    bookings: { staffs: [{ id: 7, name: 'Davi' }] },
    billing: { payments },
    site: { orders: [{ phone: '5511988887777', message: 'Saiu' }] },
  })
  const { calendar, bookings, billing, site } =
    await get<Pick<World, 'calendar' | 'bookings' | 'billing' | 'site'>>('/api/world')
  expect(site).toMatchObject({ orders: [{ message: 'Saiu', enviado: 0, instance: 'default' }], reminders: [] })
  // The request named no customers, so the two that were there must have survived the new
  // payments.
  expect(billing).toMatchObject({ payments, customers: [{ id: 'cus_1' }, { id: 'cus_2' }] })
  expect(calendar).toMatchObject({ events: [{ ...event, status: 'confirmed' }], fails })
  expect(bookings).toMatchObject({ staffs: [{ name: 'Davi' }], appointments: [] })
  expect(bookings.business.map(({ slug }) => slug)).toContain('loja')
})

/**
 * Both dates have the shape that the schema asks for, so the refusal has to come when the event is
 * put into the calendar.
 */
const backwards = { start: { date: '2030-01-08' }, end: { date: '2030-01-07' } }

// 404 is for things that are not there, 400 for input that cannot be used. Some rows get past the
// schema and are refused further in: 12345 has the five digits that the pattern wants, and "soon"
// is a string like "24h". The century is 100 × 365.25 = 36525 days.
test.for([
  ['an unknown request', 404, '/api/nothing', {}],
  ['an unknown instance', 404, '/api/drop', { instance: 'nobody' }],
  ['a name that leads elsewhere', 400, '/api/pair', { instance: '../loja', number: '5511999990000' }],
  ['a number that has no phone', 400, '/api/pair', { instance: 'nova', number: '12345' }],
  ['a missing field', 400, '/api/pair', { instance: 'default' }],
  ['an empty message', 400, '/api/messages', { instance: 'default', from: '5511988887777' }],
  ['an answer without a status', 400, '/api/models', { answers: [{ status: 99 }] }],
  ['an event that ends before it begins', 400, '/api/world', { calendar: { events: [backwards] } }],
  ['a record of an unknown service', 400, '/api/world', { payments: {} }],
  ['no duration', 400, '/api/clock', { advance: 'soon' }],
  ['a century', 400, '/api/clock', { advance: '36525d' }],
] as const)('%s is refused with its reason', async ([, status, path, body]) => {
  const response = await post(path, body)
  expect(response.status).toBe(status)
  // Equality allows no field beside error, so a refusal may not carry a stack or other details.
  expect(await response.json()).toEqual({ error: expect.any(String) })
})

test("another site's page gets nothing", async () => {
  // A browser names the calling page's site in Origin, so this header makes the request look like
  // one from a foreign page.
  const { status } = await fetch(`${address}/api/state`, { headers: { Origin: 'https://example.com' } })
  expect(status).toBe(403)
})
