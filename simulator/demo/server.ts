import { readFile } from 'node:fs/promises'
import { createServer, type IncomingMessage } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { lookup } from 'mime-types'
import * as v from 'valibot'
import type { World } from '../index.ts'
import { NotFound, requests } from './requests.ts'

const pageFolder = join(import.meta.dirname, '../../dist/phones')

/** Serves the phones' page and the JSON requests, to this computer only; resolves to their address. */
export async function serve(world: Promise<World>, port: number): Promise<string> {
  const server = createServer(async (request, response) => {
    const { status, type, body } = await answerTo(world, request)
    response.writeHead(status, { 'Content-Type': type, 'Cache-Control': 'no-store' }).end(body)
  })
  await new Promise<void>((resolve, reject) => server.once('error', reject).listen(port, '127.0.0.1', resolve))
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}/`
}

interface Answer {
  status: number
  type: string
  body: string | Buffer
}

async function answerTo(world: Promise<World>, request: IncomingMessage): Promise<Answer> {
  try {
    if (!isFromHere(request)) return json(403, { error: 'Only pages and programs of this computer may ask' })
    const { pathname, searchParams } = new URL(request.url!, 'http://localhost')
    if (!pathname.startsWith('/api/')) return await file(pathname)
    const { input, answer } = requests[`${request.method} ${pathname}`] ?? notThere(`${request.method} ${pathname}`)
    const given = request.method === 'GET' ? Object.fromEntries(searchParams) : JSON.parse(await text(request))
    return json(200, (await answer(await world, v.parse(input, given))) ?? { ok: true })
  } catch (error) {
    return json(error instanceof NotFound ? 404 : 400, { error: explain(error as Error) })
  }
}

/** Another site's page would name itself as the origin, or reach this port under a name of its own. */
function isFromHere({ headers, socket }: IncomingMessage): boolean {
  const hosts = ['127.0.0.1', 'localhost'].map(name => `${name}:${socket.localPort}`)
  const origins = [undefined, ...hosts.map(host => `http://${host}`)]
  return hosts.includes(headers.host!) && origins.includes(headers.origin)
}

const json = (status: number, value: unknown): Answer => ({
  status,
  type: 'application/json',
  body: JSON.stringify(value),
})

async function file(path: string): Promise<Answer> {
  const name = path === '/' ? 'index.html' : /^\/((assets\/)?[\w-][\w.-]*)$/.exec(path)?.[1]
  const body = name && (await readFile(join(pageFolder, name)).catch(() => undefined))
  return body ? { status: 200, type: lookup(name) || 'application/octet-stream', body } : notThere(path)
}

function notThere(what: string): never {
  throw new NotFound(`There is no ${what}`)
}

function explain(error: Error): string {
  if (!v.isValiError(error)) return error.message
  return error.issues.map(issue => [v.getDotPath(issue), issue.message].filter(Boolean).join(': ')).join('; ')
}
