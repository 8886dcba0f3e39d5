import { MINUTE_MS } from '../../../shared/units.ts'
import type { ChatAddress } from './buffer.ts'
import { WorkMap } from './chat-map.ts'
import type { Line } from './line.ts'

/** The end of the newest answer of each chat. */
const newest = new WorkMap<Promise<void>>()

/** An answer's place among the answers of its chat: it begins when the one before it has gone out whole. */
export interface Floor {
  /** Resolves when the answer may begin; the first call takes the place. */
  isFree(): Promise<void>
  /** Lets the next answer begin. */
  leaves(): void
}

export function floorOf(instanceId: string, chatId: string): Floor {
  const end = Promise.withResolvers<void>()
  let begins: Promise<void> | undefined
  return {
    isFree() {
      if (begins) return begins
      begins = newest.get(instanceId, chatId) ?? Promise.resolve()
      newest.set(instanceId, chatId, end.promise)
      return begins
    },
    leaves() {
      end.resolve()
      if (newest.get(instanceId, chatId) === end.promise) newest.delete(instanceId, chatId)
    },
  }
}

/** Whether an account is in the middle of an answer. */
export const isSpeaking = (instanceId: string): boolean => newest.entries(instanceId).length > 0

const LONGEST_ANSWER_MS = 3 * MINUTE_MS

/**
 * Says something between a chat's answers, and never within one. An answer that hangs although the line holds, because its
 * model does, holds it up for some minutes at most.
 */
export async function betweenAnswers<T>(
  { instanceId, chatId, line }: ChatAddress & { line: Line },
  say: () => Promise<T>,
): Promise<T> {
  const floor = floorOf(instanceId, chatId)
  try {
    await Promise.race([floor.isFree(), line.holds(LONGEST_ANSWER_MS)])
    return await say()
  } finally {
    floor.leaves()
  }
}
