import { HOUR_MS, MINUTE_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import { ChatMap } from '../chat/index.ts'
import type { Stage, Turn } from '../turn.ts'
import { yesOrNoIn } from '../words/index.ts'

/** A machine answers before so many others have asked something. */
const MOST_CHATS = 1000

/** How many turns each chat has had since an hour began, and what it said last, when, and how often in a row. */
const talks = new ChatMap<{ turns: number; began: number; text: string; at: number; times: number }>(MOST_CHATS)

const SOON_MS = 10 * MINUTE_MS

/** Gives the turns of the hour. */
function count(turn: Turn): number {
  const { text } = turn
  const at = now()
  const talk = talks.get(turn) ?? { turns: 0, began: at, text: '', at, times: 0 }
  if (at - talk.began >= HOUR_MS) Object.assign(talk, { turns: 0, began: at })
  talk.turns++
  const isRepeated = talk.text === text && at - talk.at < SOON_MS
  // Whoever sends one picture after the other is a person.
  if (text) Object.assign(talk, { text, at, times: isRepeated ? talk.times + 1 : 1 })
  talks.set(turn, talk)
  return talk.turns
}

/** No customer asks so much within an hour. */
const MOST_TURNS = 100

/**
 * Leaves another company's assistant alone, which always has something to say, and whoever else never tires: all of it costs.
 * It comes before the dialogues, and counts for `repeatsItself` what they take.
 */
export const neverTires: Stage = turn => {
  if (count(turn) <= MOST_TURNS) return false
  console.log(`🤖 A conversa ${turn.chatId} não tem fim e fica sem resposta por enquanto`)
  return true
}

const MOST_TIMES = 5

/**
 * Leaves another company's automatic reply alone, which says the same to every answer: the two would never end. The question
 * of a dialogue would go on calling for the next one.
 */
export const repeatsItself: Stage = turn => {
  const { text, chatId } = turn
  const { times = 0 } = talks.get(turn) ?? {}
  // Who answers question after question with a yes or a number is a person.
  if (!text || times <= MOST_TIMES || /^\d+$/.test(text.trim()) || yesOrNoIn(text)) return false
  console.log(`🤖 A conversa ${chatId} repete sempre o mesmo texto e fica sem resposta`)
  turn.lastly = undefined
  return true
}
