import { AsyncLocalStorage } from 'node:async_hooks'
import { once } from 'node:events'
import http, { type IncomingMessage } from 'node:http'
import https from 'node:https'
import type { OpenAI } from 'openai'
import { readWhole } from '../util/index.ts'
import { untilItPasses } from './repeats.ts'
import { ServiceError } from './requests.ts'

/** How long a service may take to answer. */
export const REQUEST_TIMEOUT_MS = 2 * 60_000
/** The same where it has a file or a long text to read. */
export const READING_TIMEOUT_MS = 10 * 60_000

/** Far more than anybody writes in a chat: a text that the assistant is trained with. */
const LONG_TEXT = 20_000

export const timeoutFor = (text: string): number => (text.length > LONG_TEXT ? READING_TIMEOUT_MS : REQUEST_TIMEOUT_MS)

/**
 * A client for OpenAI or a service that speaks its language. It costs next to nothing, so every request gets one with
 * the key that counts at that moment.
 */
export async function openaiClient(key: string, address: string, fetch = patientFetch): Promise<OpenAI> {
  const { OpenAI } = await import('openai')
  return new OpenAI({
    // To refuse an empty key is the service's part, not the library's.
    apiKey: ' ',
    // What is not given here would be read from the environment.
    adminAPIKey: null,
    defaultHeaders: {
      Authorization: `Bearer ${usableKey(key)}`,
      'OpenAI-Organization': null,
      'OpenAI-Project': null,
    },
    baseURL: address,
    fetch,
    timeout: REQUEST_TIMEOUT_MS,
    maxRetries: 0,
    logLevel: 'off',
  })
}

/** A key that the service would refuse, and that does not even reach it. */
export const refusedKey = (message: string) => new ServiceError({ status: 401, message })

/** Keys travel in a header, and a header refuses such a key by an error that quotes it. */
export function usableKey(key: string): string {
  const trimmed = key.trim()
  if (/[^\x20-\x7e]/.test(trimmed)) throw refusedKey('A chave (API key) contém caracteres que não podem ser enviados')
  return trimmed
}

/** Within it, requests end as soon as nobody waits for them any more. */
export const waitedFor = new AsyncLocalStorage<AbortSignal>()

/**
 * Does for the model services what `fetch` cannot: it asks again while a failure may pass, waits for as long as its
 * caller does, until the whole answer is here, and takes no key along to the host that a redirect names.
 */
export async function patientFetch(input: string | URL | Request, init?: RequestInit): Promise<Response> {
  // A text can hold a whole file; it goes out without another copy.
  const text = typeof init?.body === 'string' ? init.body : undefined
  const signal = AbortSignal.any([init?.signal, waitedFor.getStore()].flatMap(signal => signal ?? []))
  const request = new Request(input, { ...init, signal, body: text === undefined ? init?.body : null })
  const body = text ?? Buffer.from(await request.arrayBuffer())
  return untilItPasses(() => exchange(request, body), request.signal)
}

async function exchange({ url, method, headers, signal }: Request, body: string | Buffer): Promise<Response> {
  const { request: open } = url.startsWith('https:') ? https : http
  // Each on a line of its own: one that was kept open might be closed by the service just as the request goes out.
  const options = { method, headers: Object.fromEntries(headers), signal, agent: false }
  try {
    const [answer]: IncomingMessage[] = await once(open(url, options).end(body), 'response')
    const { statusCode: status, headers: received } = answer!
    const content = await readWhole(answer!)
    return new Response(content.length > 0 ? content : null, { status, headers: received as Record<string, string> })
  } catch (error) {
    signal.throwIfAborted()
    throw error
  }
}
