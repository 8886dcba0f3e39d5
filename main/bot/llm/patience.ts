import { now } from '../../clock.ts'
import { after, persist } from '../../timing.ts'
import { waitedFor } from './clients.ts'
import { ServiceError } from './requests.ts'

const MAX_RETRIES = 30
const DELAY_BETWEEN_ATTEMPTS = 1000
const pauses: number[] = Array(MAX_RETRIES - 1).fill(DELAY_BETWEEN_ATTEMPTS)
/** No customer waits longer, however little the service says. */
const LONGEST_WAIT_MS = 5 * 60_000
const SHORTEST_WAIT_MS = 1000

/** Asks a model for a customer, who may have waited for it before: again and again while it fails for a reason that passes. */
export async function patiently<Answer>(ask: () => Promise<Answer>, since = now()): Promise<Answer> {
  const patience = new AbortController()
  const end = after(Math.max(since + LONGEST_WAIT_MS - now(), SHORTEST_WAIT_MS), () =>
    patience.abort(new Error('O cliente já esperou demais')),
  )
  const mayPass = (error: unknown) =>
    error instanceof ServiceError && error.trouble === 'service' && !patience.signal.aborted
  try {
    return await waitedFor.run(patience.signal, () => persist(ask, pauses, mayPass))
  } finally {
    end.cancel()
  }
}
