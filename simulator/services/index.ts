import { createServer, type IncomingMessage, type OutgoingHttpHeaders, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { buffer } from 'node:stream/consumers'
import { gemini } from './gemini.ts'
import { openai, xai } from './openai.ts'
import { hooks, ondrix } from './plain.ts'
import { serveLines } from './realtime.ts'
import { createScript, failureOf, type ScriptedAnswer } from './script.ts'
import { type Incoming, Refusal, type Service, type ServiceName } from './service.ts'

export { voiceNote } from './audio.ts'
export { paint } from './picture.ts'
export { wordsOf } from './words.ts'
export type { ScriptedAnswer, ServiceName }

/** What the application reaches over HTTP: the model services, and a receiver that takes any webhook. */
export interface Services {
  /** The base addresses, as the client libraries take them. Every key that begins with "key" is valid. */
  addresses: Record<ServiceName, string>
  /** Everything that came in, oldest first, without the keys. */
  requests: RecordedRequest[]
  /** Says what is answered from now on, in place of what was said before; a text alone is an `answer`. */
  script(answers: (ScriptedAnswer | string)[]): void
  close(): Promise<void>
}

export interface RecordedRequest extends Pick<Incoming, 'at' | 'method' | 'path' | 'query' | 'body'> {
  service: ServiceName
}

const services: Record<ServiceName, Service> = { openai, gemini, xai, ondrix, hooks }

export async function startServices(): Promise<Services> {
  const requests: RecordedRequest[] = []
  const script = createScript()

  /** Gives nothing where the line breaks. */
  async function answer(name: ServiceName, request: Incoming): Promise<Reply | undefined> {
    const service = services[name]
    try {
      const question = service.read(request)
      const scripted = script.next(name, question)
      const { answer, status = 200, delay, declines, breaksOff } = scripted
      if (delay) await new Promise(resolve => setTimeout(resolve, delay))
      if (breaksOff) return undefined
      if (status >= 300) throw failureOf(service, scripted)
      const declined = declines && question.declined?.()
      return { status, body: declined || question.inForm(answer ?? question.unscripted()) }
    } catch (error) {
      const refusal = error instanceof Refusal ? error : new Refusal({ status: 500, message: `Simulator: ${error}` })
      return { status: refusal.status, headers: service.errorHeaders?.(refusal), body: service.errorBody(refusal) }
    }
  }

  async function serve(message: IncomingMessage, response: ServerResponse): Promise<void> {
    const { service, request } = await receive(message)
    const { at, method, path, query, body } = request
    requests.push({ at, service, method, path, query, body })
    const reply = await answer(service, request)
    if (!reply) return void response.destroy()
    const isFile = Buffer.isBuffer(reply.body)
    const type = isFile ? 'application/octet-stream' : 'application/json'
    response.writeHead(reply.status, { 'content-type': type, ...reply.headers })
    response.end(isFile ? reply.body : JSON.stringify(reply.body))
  }

  const server = createServer((message, response) => {
    serve(message, response).catch(() => response.destroy())
  })
  const lines = serveLines(server, script, (method, query, body) => {
    requests.push({ at: new Date(), service: 'openai', method, path: '/v1/realtime', query, body })
  })
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))

  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  return {
    addresses: {
      openai: `${address}/openai/v1`,
      gemini: `${address}/gemini`,
      xai: `${address}/xai/v1`,
      ondrix: `${address}/ondrix`,
      hooks: `${address}/hooks`,
    },
    requests,
    script: script.set,
    async close() {
      for (const line of lines.clients) line.terminate()
      const closed = new Promise(resolve => server.close(resolve))
      server.closeAllConnections()
      await closed
    },
  }
}

interface Reply {
  status: number
  headers?: OutgoingHttpHeaders
  body: object | Buffer
}

/** The first part of the path names the service, the rest is the service's own. */
async function receive(message: IncomingMessage): Promise<{ service: ServiceName; request: Incoming }> {
  const bytes = await buffer(message)
  const { pathname, searchParams } = new URL(message.url!, 'http://localhost')
  const [, name, path] = /^\/(\w*)(.*)$/.exec(pathname)!
  searchParams.delete('key')
  return {
    service: name! in services ? (name as ServiceName) : 'hooks',
    request: {
      at: new Date(),
      method: message.method!,
      path: path || '/',
      query: Object.fromEntries(searchParams),
      headers: message.headers,
      body: await read(bytes, message.headers['content-type'] ?? ''),
      size: bytes.length,
    },
  }
}

async function read(bytes: Buffer<ArrayBuffer>, type: string): Promise<unknown> {
  if (type.startsWith('multipart/form-data')) return readForm(bytes, type)
  const text = bytes.toString()
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

async function readForm(bytes: Buffer<ArrayBuffer>, type: string): Promise<Record<string, unknown>> {
  const form = await new Response(bytes, { headers: { 'content-type': type } }).formData()
  const names = [...new Set(form.keys())]
  const fields = names.map(async name => {
    if (name.endsWith('[]')) return [name, form.getAll(name)]
    const value = form.get(name)!
    return [name, typeof value === 'string' ? value : await readFile(value)]
  })
  return Object.fromEntries(await Promise.all(fields))
}

const readFile = async (file: File) => ({
  name: file.name,
  mimetype: file.type,
  base64: Buffer.from(await file.arrayBuffer()).toString('base64'),
})
