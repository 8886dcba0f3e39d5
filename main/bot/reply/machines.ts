import { MINUTE_MS } from '../../../shared/units.ts'
import { ChatMap } from '../chat/index.ts'
import type { Turn } from '../turn.ts'

const MOST_TIMES = 5
const SOON_MS = 10 * MINUTE_MS

/** What each chat said last, when, and how often in a row. */
const latest = new ChatMap<{ question: string; at: number; times: number }>()

/** Whether a chat is another company's automatic reply, which says the same to every answer: the two would never end. */
export function isMachine(turn: Turn): boolean {
  const { question } = turn
  const at = Date.now()
  const earlier = latest.get(turn)
  const isRepeated = earlier?.question === question && at - earlier.at < SOON_MS
  const times = isRepeated ? earlier.times + 1 : 1
  latest.set(turn, { question, at, times })
  return times > MOST_TIMES
}
