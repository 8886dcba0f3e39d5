import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { Readable } from 'node:stream'
import { expect, onTestFinished, test, vi } from 'vitest'
import { openaiClient, patientFetch, usableKey } from './clients.ts'

type Answer = (request: IncomingMessage, response: ServerResponse) => void

async function serviceThat(answers: Answer): Promise<string> {
  const server = createServer(answers)
  onTestFinished(() => {
    server.closeAllConnections()
    server.close()
  })
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}`
}

const question = { model: 'gpt-6-luna', input: 'Oi' }

test.each([
  [' key \n', 'Bearer key'],
  ['', 'Bearer'],
])('a client uses the key that it is given, whatever the environment says: %j', async (key, authorization) => {
  for (const name of ['API_KEY', 'ADMIN_KEY', 'ORG_ID', 'PROJECT_ID', 'BASE_URL']) {
    vi.stubEnv(`OPENAI_${name}`, 'https://other.example')
  }
  vi.stubEnv('OPENAI_CUSTOM_HEADERS', 'Authorization: Bearer other.example\nOpenAI-Organization: other.example')
  onTestFinished(() => void vi.unstubAllEnvs())
  const received: IncomingMessage[] = []
  const address = await serviceThat((request, response) => {
    received.push(request)
    response.setHeader('content-type', 'application/json').end('{}')
  })
  const client = await openaiClient(key, `${address}/v1`)
  await client.responses.create(question)
  const [{ url, headers }] = received as [IncomingMessage]
  expect([url, headers.authorization]).toEqual(['/v1/responses', authorization])
  expect(Object.values(headers).join()).not.toContain('other.example')
})

test('a key that no header can carry is refused without being quoted', () => {
  for (const key of ['sk-12\n34', 'sk-1234…']) {
    expect(() => usableKey(key)).toThrow(/^(?!.*sk-12).*API key/)
  }
})

test('an answer that never ends is given up in time, like one that never begins', async () => {
  const address = await serviceThat(({ url }, response) => {
    if (url!.startsWith('/begins')) response.setHeader('content-type', 'application/json').write('{')
  })
  for (const path of ['begins', 'silent']) {
    const client = await openaiClient('key', `${address}/${path}`)
    await expect(client.responses.create(question, { timeout: 100 })).rejects.toThrow('timed out')
  }
})

test('an answer that only grows is given up before it fills the memory', async () => {
  const megabyte = Buffer.alloc(2 ** 20)
  function* endless() {
    while (true) yield megabyte
  }
  const address = await serviceThat((_, response) => void Readable.from(endless()).pipe(response))
  await expect(patientFetch(address)).rejects.toThrow('grande demais')
})

test('a redirect is not followed, for it would take the key to another host', async () => {
  const asked: string[] = []
  const address = await serviceThat(({ url }, response) => {
    asked.push(url!)
    response.writeHead(307, { location: '/elsewhere' }).end()
  })
  const { status } = await patientFetch(`${address}/models`, { method: 'POST', body: '{}' })
  expect([status, asked]).toEqual([307, ['/models']])
})

test('a service that closes the line after its answer is reached again', async () => {
  const used = new WeakSet()
  const address = await serviceThat(({ socket }, response) => {
    if (used.has(socket)) socket.destroy()
    else response.end('{}')
    used.add(socket)
  })
  for (let request = 0; request < 2; request++) expect((await patientFetch(address)).status).toBe(200)
})
