import type { OpenAI } from 'openai'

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
export async function openaiClient(key: string, address: string): Promise<OpenAI> {
  const { OpenAI } = await import('openai')
  return new OpenAI({
    // To refuse an empty key is the service's part, not the library's.
    apiKey: usableKey(key) || ' ',
    baseURL: address,
    fetch: patientFetch,
    timeout: REQUEST_TIMEOUT_MS,
    maxRetries: 0,
    logLevel: 'off',
    // What is not given here would be read from the environment.
    adminAPIKey: null,
    organization: null,
    project: null,
  })
}

/** Keys travel in a header, and a header refuses such a key by an error that quotes it. */
export function usableKey(key: string): string {
  const trimmed = key.trim()
  if (/[^\x20-\x7e]/.test(trimmed)) throw new Error('A chave (API key) contém caracteres que não podem ser enviados')
  return trimmed
}

/**
 * `fetch` by itself gives up on a service that is silent for five minutes, and takes a key along when it is sent on to
 * another host; whoever uses this one sets the limit, and a redirect is a failure.
 */
export const patientFetch: typeof fetch = (input, init) =>
  fetch(input, { ...init, redirect: 'manual', dispatcher: patientDispatcher })

type Dispatcher = NonNullable<RequestInit['dispatcher']>

const patientDispatcher = {
  dispatch(options, handler) {
    const { [Symbol.for('undici.globalDispatcher.1')]: usual } = globalThis as unknown as Record<symbol, Dispatcher>
    return usual!.dispatch({ ...options, headersTimeout: 0, bodyTimeout: 0 }, handler)
  },
} satisfies Pick<Dispatcher, 'dispatch'> as Dispatcher
