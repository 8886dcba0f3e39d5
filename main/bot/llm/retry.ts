import { now } from '../../clock.ts'
import { persist } from '../../timing.ts'
import { reportAssistant } from '../../whatsapp/status.ts'
import { troubleOf } from './failures.ts'
import { patience, within } from './patience.ts'

const MAX_RETRIES = 30
const DELAY_BETWEEN_ATTEMPTS = 1000
const pauses: number[] = Array(MAX_RETRIES - 1).fill(DELAY_BETWEEN_ATTEMPTS)

/**
 * Asks the account's model for a customer, during an outage again and again. One attempt takes `longestMs` at most, all
 * of them five minutes. The window shows every other trouble.
 */
export async function retryRequest<Answer>(
  instanceId: string,
  ask: () => Promise<Answer>,
  longestMs = patience.usual,
): Promise<Answer> {
  const end = now() + patience.customer
  const attempt = () => within(Math.min(longestMs, end - now()), ask)
  const mayPass = (error: unknown) => troubleOf(error) === 'outage' && now() + DELAY_BETWEEN_ATTEMPTS < end
  try {
    const answer = await persist(attempt, pauses, mayPass)
    reportAssistant(instanceId)
    return answer
  } catch (error) {
    const trouble = troubleOf(error)
    if (trouble && trouble !== 'outage') reportAssistant(instanceId, trouble)
    throw error
  }
}
