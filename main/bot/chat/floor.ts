import { MINUTE_MS } from '../../../shared/units.ts'
import type { Answer } from './answer.ts'
import type { ChatAddress } from './chat-map.ts'
import type { Line } from './line.ts'
import { createQueues } from './queues.ts'

const inOrder = createQueues()

/** Whether an account is in the middle of an answer. */
export const isSpeaking = inOrder.isBusy

/** An answer's place among the answers of its chat: it begins when the one before it has gone out whole. */
export interface Floor {
  answer?: Answer
  /** Resolves when the answer may begin; the first call takes the place. */
  whenFree(): Promise<void>
  /** Lets the next answer begin. */
  leaves(): void
}

export function floorOf(chat: ChatAddress, answer?: Answer): Floor {
  const end = Promise.withResolvers<void>()
  let begins: Promise<void> | undefined
  const takePlace = () =>
    new Promise<void>(begin => {
      void inOrder(chat, () => {
        begin()
        return end.promise
      })
    })
  return {
    answer,
    whenFree: () => (begins ??= takePlace()),
    leaves: end.resolve,
  }
}

const LONGEST_ANSWER_MS = 3 * MINUTE_MS

/**
 * Says something between a chat's answers, and never within one. An answer that hangs although the line holds, because its
 * model does, holds it up for some minutes at most.
 */
export async function betweenAnswers<T>(chat: ChatAddress & { line: Line }, say: () => Promise<T>): Promise<T> {
  const floor = floorOf(chat)
  try {
    await Promise.race([floor.whenFree(), chat.line.holds(LONGEST_ANSWER_MS)])
    return await say()
  } finally {
    floor.leaves()
  }
}
