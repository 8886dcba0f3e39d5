import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { expect, onTestFinished, test, vi } from 'vitest'
import { openaiClient, patientFetch, usableKey } from './clients.ts'

/** What a request of the client carries. */
async function headersOf(key: string): Promise<Headers> {
  using fetch = vi.spyOn(globalThis, 'fetch').mockImplementation(async () => Response.json({}))
  const client = await openaiClient(key, 'https://gateway.example/v1')
  await client.responses.create({ model: 'gpt-6-luna', input: 'Oi' })
  const [address, request] = fetch.mock.lastCall!
  expect(address).toBe('https://gateway.example/v1/responses')
  return new Headers(request!.headers)
}

test('a client uses the key and the address that it is given, whatever the environment says', async () => {
  const variables = ['API_KEY', 'ADMIN_KEY', 'ORG_ID', 'PROJECT_ID', 'BASE_URL']
  for (const name of variables) vi.stubEnv(`OPENAI_${name}`, 'https://other.example')
  for (const [key, authorization] of [
    [' key \n', 'Bearer key'],
    ['', 'Bearer'],
  ] as const) {
    const headers = await headersOf(key)
    expect(headers.get('authorization')).toBe(authorization)
    expect([...headers.values()].join()).not.toContain('other.example')
  }
})

test('a key that no header can carry is refused without being quoted', () => {
  for (const key of ['sk-12\n34', 'sk-1234…']) {
    expect(() => usableKey(key)).toThrow(/^(?!.*sk-12).*API key/)
  }
})

test('a redirect is not followed, for it would take the key to another host', async () => {
  const asked: string[] = []
  const server = createServer(({ url }, response) => {
    asked.push(url!)
    response.writeHead(307, { location: '/elsewhere' }).end()
  })
  onTestFinished(() => void server.close())
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  const { port } = server.address() as AddressInfo
  const { status } = await patientFetch(`http://127.0.0.1:${port}/models`, { method: 'POST', body: '{}' })
  expect([status, asked]).toEqual([307, ['/models']])
})
