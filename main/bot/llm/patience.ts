import { now } from '../../clock.ts'
import { after, persist } from '../../timing.ts'
import { waitedFor } from './clients.ts'
import { ServiceError } from './requests.ts'
import { whenBack } from './troubles.ts'

const MAX_RETRIES = 30
const DELAY_BETWEEN_ATTEMPTS = 1000
const pauses: number[] = Array(MAX_RETRIES - 1).fill(DELAY_BETWEEN_ATTEMPTS)
/** No customer waits longer, however little the service says. */
const LONGEST_WAIT_MS = 5 * 60_000
const SHORTEST_WAIT_MS = 1000

/** Somebody has waited so long in vain: until the models are back, the next customers and the staff hear soon of it. */
let areAway = false
const WAIT_WHILE_AWAY_MS = 30_000
whenBack(() => {
  areAway = false
})

/** Asks a model for a customer, who may have waited for it before: again and again while it fails for a reason that passes. */
export async function patiently<Answer>(ask: () => Promise<Answer>, since = now()): Promise<Answer> {
  const patience = new AbortController()
  let hasFailed = false
  const longest = areAway ? WAIT_WHILE_AWAY_MS : LONGEST_WAIT_MS
  const end = after(Math.max(since + longest - now(), SHORTEST_WAIT_MS), () => {
    areAway ||= hasFailed
    patience.abort(new Error('O cliente já esperou demais'))
  })
  function mayPass(error: unknown): boolean {
    const isService = error instanceof ServiceError && error.trouble === 'service'
    hasFailed ||= isService
    return isService && !patience.signal.aborted
  }
  try {
    const answer = await waitedFor.run(patience.signal, () => persist(ask, pauses, mayPass))
    areAway = false
    return answer
  } finally {
    end.cancel()
  }
}
