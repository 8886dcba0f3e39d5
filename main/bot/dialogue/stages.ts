import { type ChatAddress, questionAt } from '../chat/index.ts'
import type { Stage, Turn } from '../turn.ts'
import type { Asked } from './dialogue.ts'

/** The question that a dialogue waits with; only dialogues ask. */
const askedAt = (chat: ChatAddress, at?: number) => questionAt(chat, at) as Asked | undefined

/** What a customer is being asked in a dialogue. */
export const openQuestion = (chat: ChatAddress): string | undefined => askedAt(chat)?.says

const questionFor = (turn: Turn): Asked | undefined => askedAt(turn, turn.heard[0]!.at)

/** Takes an answer to the dialogue that the chat is in, as far as that needs no model. */
export const plainAnswer: Stage = turn => {
  const question = questionFor(turn)
  if (!question) return false
  question.isAtWork = true
  return question.hears(turn, true)
}

/** Takes any other answer to it. */
export const dialogueAnswer: Stage = turn => questionFor(turn)?.hears(turn, false) ?? false

/** Asks again what a turn has left open. */
export async function repeatQuestion(turn: Turn): Promise<void> {
  const question = questionFor(turn)
  if (question?.isAtWork) await question.repeats(turn)
}
