import { HOUR_MS, MINUTE_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import { ChatMap } from '../chat/index.ts'
import type { Turn } from '../turn.ts'
import { yesOrNoIn } from '../util/index.ts'

const MOST_TIMES = 5
const SOON_MS = 10 * MINUTE_MS

/** What each chat said last, when, and how often in a row. */
const latest = new ChatMap<{ text: string; at: number; times: number }>()

/** No customer asks so much within an hour. */
const MOST_TURNS = 100

/** Since when each chat's turns are counted, for an hour, and how many there were. */
const talks = new ChatMap<{ began: number; turns: number }>()

/**
 * Whether a chat is another company's automatic reply, which says the same to every answer, or its assistant, which never
 * tires: the two would never end, and each answer costs.
 */
export function isMachine(turn: Turn): boolean {
  const neverTires = countTurn(turn) > MOST_TURNS
  return repeatsItself(turn) || neverTires
}

function countTurn(turn: Turn): number {
  const at = now()
  const talk = talks.get(turn)
  const { began, turns } = talk && at - talk.began < HOUR_MS ? talk : { began: at, turns: 0 }
  talks.set(turn, { began, turns: turns + 1 })
  return turns + 1
}

function repeatsItself(turn: Turn): boolean {
  const { text } = turn
  // Whoever sends one picture after the other is a person, and so is who answers question after question with a yes.
  if (!text || /^\d+$/.test(text.trim()) || yesOrNoIn(text)) return false
  const at = now()
  const earlier = latest.get(turn)
  const isRepeated = earlier?.text === text && at - earlier.at < SOON_MS
  const times = isRepeated ? earlier.times + 1 : 1
  latest.set(turn, { text, at, times })
  return times > MOST_TIMES
}
