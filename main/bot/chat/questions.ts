import { HOUR_MS, MINUTE_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import { type ChatAddress, ChatMap } from './chat-map.ts'
import { saidAt } from './facts.ts'

/** The kind of answer that a dialogue waits for. Only the step that asked gets a file or a password. */
export type Awaited = 'text' | 'file' | 'password'

/** A dialogue's question to a chat. */
export interface Question {
  awaits: Awaited
  /** In milliseconds since 1970. */
  askedAt: number
  /** The customer has known it since then, however often it has come again. */
  readAt?: number
  /** An answer counts for this time. */
  lastsMs: number
  /** A turn is at work with it: nothing that is said there closes it. */
  isAtWork?: boolean
}

/** The latest question to each chat. Another dialogue's takes its place, so that a chat is in one at a time. */
const questions = new ChatMap<Question>()

export const setQuestion = (chat: ChatAddress, question: Question): void => questions.set(chat, question)

export const dropQuestion = (chat: ChatAddress): void => questions.delete(chat)

/**
 * The question, while it is the last thing that the customer has read, however long ago. One for a password stays open
 * after other words, too: no other stage may get the answer.
 */
export function lastQuestion(chat: ChatAddress): Question | undefined {
  const question = questions.get(chat)
  if (!question) return undefined
  const isLast = question.isAtWork || question.awaits === 'password' || saidAt(chat) <= question.askedAt
  return isLast ? question : undefined
}

/** The question that is open for what a customer writes at this time. */
export function questionAt(chat: ChatAddress, at = now()): Question | undefined {
  const question = lastQuestion(chat)
  return question && at - question.askedAt < question.lastsMs ? question : undefined
}

/** The answer that the chat's dialogue waits for; nothing where it is in none. */
export const awaited = (chat: ChatAddress): Awaited | undefined => questionAt(chat)?.awaits

/** After this time the shop speaks of something else, which closes the question. */
const PATIENCE_MS = 10 * MINUTE_MS

/**
 * Whether the shop says nothing of its own accord, because a dialogue waits for the customer. A question for a password
 * holds it back for an hour.
 */
export function isHeldForAnswer(chat: ChatAddress): boolean {
  const question = questionAt(chat)
  if (!question) return false
  return now() - question.askedAt < (question.awaits === 'password' ? HOUR_MS : PATIENCE_MS)
}

/** Whether any chat has just been asked something. */
export const isAnyAwaited = (): boolean => questions.values().some(({ askedAt }) => now() - askedAt < PATIENCE_MS)
