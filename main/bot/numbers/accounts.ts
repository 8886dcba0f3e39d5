import { delay, persist } from '../../timing.ts'
import { type Line, lineOf } from '../chat/index.ts'

// Nobody outside knows what WhatsApp puts up with, but thousands of look-ups in a row have cost accounts their number.
const NUMBERS_PER_REQUEST = 50
const PAUSE_MS = 10_000
const PAUSES_AFTER_FAILURES_MS = [60_000, 120_000, 180_000, 240_000]

/**
 * The numbers that have an account, each once and as WhatsApp writes it. Thousands take a while, and `tell` hears how
 * many are done. A line that breaks on the way holds it up; without one at the start it raises.
 */
export async function accountsOf(
  instanceId: string,
  numbers: string[],
  tell?: (done: number, total: number) => void,
  mayPass: (error: unknown) => boolean = () => true,
): Promise<string[]> {
  const line = lineOf(instanceId)
  const wanted = [...new Set(numbers)]
  if (wanted.length > 0 && !line.session) throw new Error('O WhatsApp não está conectado')
  const asksAgain = (error: unknown) => line.session !== undefined && mayPass(error)
  const accounts = new Set<string>()
  for (let done = 0; done < wanted.length; done += NUMBERS_PER_REQUEST) {
    tell?.(done, wanted.length)
    if (done > 0) await delay(PAUSE_MS)
    const some = wanted.slice(done, done + NUMBERS_PER_REQUEST)
    // WhatsApp may find it too fast, or give no answer.
    const found = await persist(() => lookUp(line, some), PAUSES_AFTER_FAILURES_MS, asksAgain)
    for (const account of found) accounts.add(account)
  }
  tell?.(wanted.length, wanted.length)
  return [...accounts]
}

const isTooFast = (error: unknown): boolean => (error as { data?: unknown }).data === 429

/** The same while customers wait for it: where WhatsApp gives no answer, it raises at once. */
export const accountsInTime = (instanceId: string, numbers: string[]): Promise<string[]> =>
  accountsOf(instanceId, numbers, undefined, isTooFast)

/** Asks once for the accounts of a few numbers. */
export const lookUp = (line: Line, numbers: string[]): Promise<string[]> =>
  line.through(async session => {
    const answer = await session.onWhatsApp(...numbers)
    if (!answer) throw new Error('O WhatsApp não respondeu à verificação de números')
    return answer.filter(({ exists }) => exists).map(({ jid }) => jid.replace(/[:@].*/, ''))
  })
