import type { Stage, Turn } from '../turn.ts'
import { openQuestion } from './dialogue.ts'

/** The question that the turn may answer. */
const questionFor = (turn: Turn) => openQuestion(turn, turn.heard[0]!.at)

/** Whether the customer had read that question when he last wrote: only then does he agree to it. */
export const hasReadQuestion = (turn: Turn): boolean => turn.heard.at(-1)!.at >= (questionFor(turn)?.readAt ?? Infinity)

/** Takes an answer to the dialogue that the chat is in, as far as that needs no model. */
export const plainAnswer: Stage = turn => {
  const question = questionFor(turn)
  if (!question) return false
  question.isAtWork = true
  return question.hears(turn, true)
}

/** Takes any other answer to that dialogue. */
export const dialogueAnswer: Stage = turn => questionFor(turn)?.hears(turn, false) ?? false

/** Repeats the question that a turn has left open. */
export async function repeatQuestion(turn: Turn): Promise<void> {
  const question = questionFor(turn)
  if (question?.isAtWork) await question.repeats(turn)
}
