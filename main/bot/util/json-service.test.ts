import { inspect } from 'node:util'
import * as v from 'valibot'
import { afterAll, beforeEach, expect, test } from 'vitest'
import { startServices } from '../../../simulator/services/index.ts'
import { askJson, isRefusal, type JsonService, RequestFailed } from './json-service.ts'
import { entriesOf } from './pages.ts'

const { addresses, billing, requests, close } = await startServices()
afterAll(close)
beforeEach(() => requests.splice(0))

const service: JsonService = { name: 'O Asaas' }
const list = v.object({ data: v.array(v.unknown()) })
const secret = 'key-1234'

function ask(path = 'customers?cpfCnpj=98765432100', answer: v.GenericSchema = list) {
  return askJson(service, `${addresses.billing}/${path}`, answer, { headers: { access_token: secret } })
}

test('a redirect is followed with the key on the same host, and to no other', async () => {
  const place = `${addresses.billing}/payments`
  billing.fails = [{ status: 308, location: place, times: 1 }]
  expect(await ask()).toMatchObject({ data: { length: 6 } })
  billing.fails = [{ status: 307, location: place.replace('127.0.0.1', 'localhost'), times: 1 }]
  await expect(ask()).rejects.toMatchObject({ status: 307 })
  expect(requests.map(({ path }) => path)).toEqual(['/v3/customers', '/v3/payments', '/v3/customers'])
})

test('an answer without end is given up after a few megabytes', async () => {
  billing.fails = [{ isEndless: true, times: 1 }]
  await expect(ask()).rejects.toThrow('grande demais')
})

test('a list that always has another page ends with an error', async () => {
  let asked = 0
  const pages = entriesOf(async (page: number = 0) => ({ entries: [++asked], next: page + 1 }))
  await expect(async () => {
    for await (const _ of pages);
  }).rejects.toThrow('não tem fim')
  expect(asked).toBeLessThan(1000)
})

test.for([
  ['repeats it in its refusal', () => ask(), { status: 400, reason: 'invalid_action', repeatsRequest: true }, true],
  ['repeats it in the code', () => ask(), { status: 400, reason: secret }, true],
  ['answers something else', () => ask('customers', v.object({ data: v.literal('Ana') })), {}, false],
  ['is not reached', () => askJson(service, `http://127.0.0.1:1/?password=${secret}`, list), {}, false],
  ['has an address that is none', () => askJson(service, `http://?password=${secret}`, list), {}, false],
  [
    'cannot get the header',
    () => askJson(service, addresses.billing, list, { headers: { key: `${secret}…` } }),
    {},
    false,
  ],
] as const)('nothing of a request is told when the service %s', async ([, request, failure, isNo]) => {
  service.code = v.pipe(
    v.object({ errors: v.array(v.object({ code: v.string() })) }),
    v.transform(({ errors }) => errors[0]!.code),
  )
  billing.fails = [{ ...failure, times: 1 }]
  const error = await request().catch(error => error)
  expect(error).toBeInstanceOf(RequestFailed)
  expect(isRefusal(error)).toBe(isNo)
  expect(inspect(error)).not.toMatch(/key-1234|98765432100|Ana/)
})
