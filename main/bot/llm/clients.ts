import type { OpenAI } from 'openai'
import { Agent } from 'undici'
import { MINUTE_MS } from '../../../shared/units.ts'
import { ServiceError } from './failures.ts'

/** A service has this long to answer. */
export const REQUEST_TIMEOUT_MS = 2 * MINUTE_MS
/** It has longer where it reads a file or a long text. */
export const READING_TIMEOUT_MS = 10 * MINUTE_MS

/** Nobody writes as much in a chat: a longer text is one that the assistant is trained with. */
const LONG_TEXT = 20_000

export const timeoutFor = (text: string): number => (text.length > LONG_TEXT ? READING_TIMEOUT_MS : REQUEST_TIMEOUT_MS)

/** The client libraries repeat a failed request this often. */
export const LIBRARY_RETRIES = 2

/** By itself `fetch` waits for five minutes at most. */
const dispatcher = new Agent({ headersTimeout: READING_TIMEOUT_MS, bodyTimeout: READING_TIMEOUT_MS })

/** Follows no redirect, which would take the key to another host. */
export const serviceFetch: typeof fetch = (input, init) => fetch(input, { ...init, redirect: 'manual', dispatcher })

/** A key as it travels. A header refuses some keys by an error that quotes them, so they do not get that far. */
export function usableKey(key: string): string {
  const trimmed = key.trim()
  if (!trimmed) throw new ServiceError({ message: 'A chave (API key) não está configurada' }, 'noKey')
  if (/^[\x20-\x7e]+$/.test(trimmed)) return trimmed
  throw new ServiceError({ message: 'A chave (API key) contém caracteres que não podem ser enviados' }, 'refusedKey')
}

/**
 * A client for OpenAI or a service that speaks its language. It costs next to nothing, so every request gets one with
 * the key that counts at that moment.
 */
export async function openaiClient(key: string, baseURL: string): Promise<OpenAI> {
  const apiKey = usableKey(key)
  const { OpenAI } = await import('openai')
  return new OpenAI({
    apiKey,
    // The library reads from the environment what it is not given here.
    adminAPIKey: null,
    defaultHeaders: { Authorization: `Bearer ${apiKey}`, 'OpenAI-Organization': null, 'OpenAI-Project': null },
    baseURL,
    fetch: serviceFetch,
    timeout: REQUEST_TIMEOUT_MS,
    maxRetries: LIBRARY_RETRIES,
    logLevel: 'off',
  })
}
