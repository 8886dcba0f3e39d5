import { HOUR_MS, MINUTE_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import { ChatMap } from '../chat/index.ts'
import type { Stage, Turn } from '../turn.ts'
import { yesOrNoIn } from '../words/index.ts'

/** A machine answers before so many others have asked something. */
const MOST_CHATS = 1000

const MOST_TIMES = 5
const SOON_MS = 10 * MINUTE_MS

/** What each chat said last, when, and how often in a row. */
const latest = new ChatMap<{ text: string; at: number; times: number }>(MOST_CHATS)

/** Of every turn: a dialogue may take it before `repeatsItself` gets it. */
function countRepeats(turn: Turn): void {
  const { text } = turn
  // Whoever sends one picture after the other is a person.
  if (!text) return
  const at = now()
  const said = latest.get(turn) ?? { text: '', at, times: 0 }
  const isRepeated = said.text === text && at - said.at < SOON_MS
  latest.set(turn, Object.assign(said, { text, at, times: isRepeated ? said.times + 1 : 1 }))
}

/**
 * Leaves another company's automatic reply alone, which says the same to every answer: the two would never end. The question
 * of a dialogue would go on calling for the next one.
 */
export const repeatsItself: Stage = turn => {
  const { text, chatId } = turn
  const { times } = latest.get(turn) ?? { times: 0 }
  // Who answers question after question with a yes or a number is a person.
  if (!text || times <= MOST_TIMES || /^\d+$/.test(text.trim()) || yesOrNoIn(text)) return false
  console.log(`🤖 A conversa ${chatId} repete sempre o mesmo texto e fica sem resposta`)
  turn.lastly = undefined
  return true
}

/** No customer asks so much within an hour. */
const MOST_TURNS = 100

/** Since when each chat's turns are counted, for an hour, and how many there were. */
const talks = new ChatMap<{ began: number; turns: number }>(MOST_CHATS)

/** Leaves another company's assistant alone, which always has something to say, and whoever else never tires: all of it costs. */
export const neverTires: Stage = turn => {
  countRepeats(turn)
  const at = now()
  const talk = talks.get(turn)
  if (!talk || at - talk.began >= HOUR_MS) {
    talks.set(turn, { began: at, turns: 1 })
    return false
  }
  talk.turns++
  if (talk.turns <= MOST_TURNS) return false
  console.log(`🤖 A conversa ${turn.chatId} não tem fim e fica sem resposta por enquanto`)
  return true
}
