import { config } from '../../../config.ts'
import { persist } from '../../../timing.ts'

/** Where one of Google's hosts is reached: "oauth2.googleapis.com/token". */
export const googleAddress = (place: string): string =>
  config.PEXARO_GOOGLE_URL ? `${config.PEXARO_GOOGLE_URL}/${place}` : `https://${place}`

/** What Google refuses. Its message holds nothing of the request, which carries tokens. */
export class GoogleError extends Error {
  override name = 'GoogleError'
  status: number
  reason: string

  constructor(status: number, answer: ErrorAnswer) {
    const { error, error_description } = answer
    const isText = typeof error === 'string'
    super((isText ? error_description : error?.message) ?? `status ${status}`)
    this.status = status
    this.reason = (isText ? error : error?.errors?.[0]?.reason) ?? ''
  }
}

/** The calendar and the accounts word it differently. */
interface ErrorAnswer {
  error?: string | { message?: string; errors?: { reason?: string }[] }
  error_description?: string
}

/** Whether Google has said no for good; everything else leaves open what has become of the request. */
export const isRefusal = (error: unknown): error is GoogleError =>
  error instanceof GoogleError && error.status < 500 && error.status !== 429 && !/rateLimit/i.test(error.reason)

/** For a request and its repetitions; nobody waits longer for an answer. */
const PATIENCE_MS = 30_000
const PAUSES_MS = [1000, 2000, 4000]

/** Sends a request, and again while it fails for a reason that may pass: each must do no harm when it arrives twice. */
export function askGoogle<Answer>(address: string, init: RequestInit = {}): Promise<Answer> {
  const signal = AbortSignal.timeout(PATIENCE_MS)
  const mayPass = (error: unknown) => !isRefusal(error) && !signal.aborted
  return persist(() => answerTo<Answer>(address, { ...init, signal }), PAUSES_MS, mayPass)
}

async function answerTo<Answer>(address: string, init: RequestInit): Promise<Answer> {
  const response = await fetch(address, init)
  const text = await response.text()
  if (!response.ok) throw new GoogleError(response.status, errorIn(text))
  return JSON.parse(text || 'null')
}

/** Some errors come as a page. */
function errorIn(text: string): ErrorAnswer {
  try {
    return JSON.parse(text)
  } catch {
    return {}
  }
}
