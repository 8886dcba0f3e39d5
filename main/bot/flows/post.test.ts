import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { text } from 'node:stream/consumers'
import { expect, onTestFinished, test } from 'vitest'
import { post } from './post.ts'

/** A system whose addresses lead elsewhere, each by its status. */
async function startSystem() {
  const taken: string[] = []
  const server = createServer(async (request, response) => {
    const { method, url, headers } = request
    taken.push([method, url, headers.authorization, await text(request)].filter(Boolean).join(' '))
    const status = Number(url!.slice(1)) || 200
    response.writeHead(status, status === 200 ? {} : { location: '/end' }).end()
  })
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  onTestFinished(() => void server.close())
  return { taken, host: `127.0.0.1:${(server.address() as AddressInfo).port}` }
}

test('what an address leads on to gets the message, unless the system has taken it before', async () => {
  const { taken, host } = await startSystem()
  for (const path of ['301', '308', '302']) expect(await post(`http://${host}/${path}`, { id: 7 })).toBeUndefined()
  expect(taken).toEqual(['/301', '/end', '/308', '/end', '/302'].map(path => `POST ${path} {"id":7}`))
})

test('the name and password of an address open the system’s door', async () => {
  const { taken, host } = await startSystem()
  await post(`http://loja:p%C3%A3o@${host}/`, {})
  expect(taken).toEqual([`POST / Basic ${Buffer.from('loja:pão').toString('base64')} {}`])
})
