import { ChatMap } from '../chat/index.ts'
import type { Turn } from '../turn.ts'

const MOST_TIMES = 5
const SOON_MS = 10 * 60_000

/** What each chat said last, when, and how often in a row. */
const latest = new ChatMap<{ text: string; at: number; times: number }>()

/** Whether a chat is another company's automatic reply, which says the same to every answer: the two would never end. */
export function isMachine({ instanceId, chatId, text }: Turn): boolean {
  const at = Date.now()
  const earlier = latest.get(instanceId, chatId)
  const isRepeated = earlier?.text === text && at - earlier.at < SOON_MS
  const times = isRepeated ? earlier.times + 1 : 1
  latest.set(instanceId, chatId, { text, at, times })
  return times > MOST_TIMES
}
