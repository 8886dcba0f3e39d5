import type { AssistantTrouble } from '../../../shared/assistant.ts'
import { MINUTE_MS } from '../../../shared/units.ts'

/** What a service's refusal means. */
interface Failure {
  /** What keeps the service from answering this account; null when only this request was refused. `service` passes. */
  trouble: AssistantTrouble | null
  /** How long the service wants to be left alone. */
  pauseMs: number
}

/** Reads a refusal; nothing for an answer that is none. */
export async function failureIn(answer: Response): Promise<Failure | undefined> {
  if (answer.ok) return undefined
  const text = await answer.clone().text()
  return { trouble: troubleIn(answer.status, text), pauseMs: pauseIn(answer.headers, text) }
}

/** The services tell an empty balance, or a day's allowance, from too many requests by their types, codes and words. */
const usedUp =
  /insufficient_quota|credit_balance_exhausted|(spend|usage)_limit_exceeded|credits are depleted|all available credits|out of credits|PerDay|\b0\/0\b/i
const billingIsOff = /FAILED_PRECONDITION/
const refusedKey = /API_KEY_INVALID|incorrect API key/i
/** The key is good, but not for this model, or not for the list of models. */
const limitedKey = /model_not_found|api\.model\.read/

export function troubleIn(status: number, text: string): AssistantTrouble | null {
  if (status === 402 || ([403, 429].includes(status) && usedUp.test(text))) return 'balance'
  if (status === 400 && billingIsOff.test(text)) return 'balance'
  if ([401, 403].includes(status)) return limitedKey.test(text) ? null : 'key'
  if (status === 400 && refusedKey.test(text)) return 'key'
  return status === 429 || status >= 500 ? 'service' : null
}

function pauseIn(headers: Headers, text: string): number {
  const [, retryDelay] = /"retryDelay":\s*"([\d.]+)s"/.exec(text) ?? []
  const seconds = Number(headers.get('retry-after') ?? retryDelay)
  const usual = /per minute/i.test(text) ? MINUTE_MS : 0
  return Number(headers.get('retry-after-ms')) || seconds * 1000 || usual
}
