import { MINUTE_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import { persist } from '../../timing.ts'
import { reportAssistant } from '../../whatsapp/status.ts'
import { troubleOf } from './failures.ts'

const MAX_RETRIES = 30
const DELAY_BETWEEN_ATTEMPTS = 1000
const pauses: number[] = Array(MAX_RETRIES - 1).fill(DELAY_BETWEEN_ATTEMPTS)
/** No attempt begins later. */
const LONGEST_WAIT_MS = 5 * MINUTE_MS

/** Asks the account's model for a customer, during an outage again and again. The window shows every other trouble. */
export async function retryRequest<Answer>(instanceId: string, ask: () => Promise<Answer>): Promise<Answer> {
  const end = now() + LONGEST_WAIT_MS - DELAY_BETWEEN_ATTEMPTS
  try {
    const answer = await persist(ask, pauses, error => troubleOf(error) === 'outage' && now() < end)
    reportAssistant(instanceId)
    return answer
  } catch (error) {
    const trouble = troubleOf(error)
    if (trouble && trouble !== 'outage') reportAssistant(instanceId, trouble)
    throw error
  }
}
