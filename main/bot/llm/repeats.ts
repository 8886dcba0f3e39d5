import { after } from '../../timing.ts'
import { failureIn } from './failures.ts'

const PAUSES_MS = [1000, 2000, 4000, 8000]
/** Nobody waits longer for an answer. */
const LONGEST_PAUSE_MS = 60_000

/** Sends a request again, after growing pauses or as the service asks, while it fails for a reason that may pass. */
export async function untilItPasses(send: () => Promise<Response>, signal: AbortSignal): Promise<Response> {
  for (const [repeats, usualMs] of PAUSES_MS.entries()) {
    let pauseMs = usualMs
    let reason: unknown
    try {
      const answer = await send()
      const failure = await failureIn(answer)
      if (failure?.trouble !== 'service' || failure.pauseMs > LONGEST_PAUSE_MS) return answer
      pauseMs = Math.max(usualMs, failure.pauseMs)
      reason = `status ${answer.status}`
    } catch (error) {
      if (!isBrokenLine(error)) throw error
      reason = error
    }
    // In an outage the log would soon hold nothing else.
    if (repeats === 0) console.warn('⏳ O serviço falhou e é chamado de novo:', reason)
    await pause(pauseMs, signal)
  }
  return send()
}

/** What the system says of a connection: ECONNRESET, ENOTFOUND; Node.js's own codes begin with ERR_. */
export const isBrokenLine = (error: unknown) => /^E(?!RR_)/.test((error as NodeJS.ErrnoException).code ?? '')

/** Ends early, with an error, when the caller waits no longer. */
function pause(milliseconds: number, signal: AbortSignal): Promise<void> {
  return new Promise((resolve, reject) => {
    const timer = after(milliseconds, resolve)
    signal.addEventListener('abort', () => {
      timer.cancel()
      reject(signal.reason)
    })
  })
}
