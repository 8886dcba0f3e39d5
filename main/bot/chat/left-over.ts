import { HOUR_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import type { Heard } from './buffer.ts'
import { type ChatAddress, ChatMap, WorkMap } from './chat-map.ts'
import { lastRead } from './latest-words.ts'
import { keepWaiting, seenTo } from './taken-in.ts'
import { backAt } from './takeover.ts'
import { isOurTurn } from './waiting.ts'

// What customers have said while no model could be asked. It belongs to their next turn, which comes by itself when the
// models are back.

export const leftOver = new ChatMap<Heard[]>()

/** The chats whose next turn is to come without a new message. */
const recalled = new WorkMap<true>()
export const isRecalled = (chat: ChatAddress): boolean => recalled.has(chat)

/** Nobody writes more before he is answered. */
const MOST_MESSAGES = 500

export function leaveForNextTurn(chat: ChatAddress, heard: Heard[]): void {
  const ids = heard.map(({ msg }) => msg.key.id)
  const earlier = leftOverOf(chat).filter(({ msg }) => !ids.includes(msg.key.id))
  const waiting = heard.map(message => ({ ...message, readBefore: message.readBefore ?? lastRead(chat) }))
  for (const { msg, readBefore } of waiting) keepWaiting(chat.instanceId, msg, readBefore)
  leftOver.set(chat, [...earlier, ...waiting].slice(-MOST_MESSAGES))
}

/** Leaves it where it is. */
export const leftOverOf = (chat: ChatAddress): Heard[] => leftOver.get(chat) ?? []

export function takeLeftOver(chat: ChatAddress): Heard[] {
  recalled.delete(chat)
  return leftOver.take(chat) ?? []
}

/** Nobody has to answer it any more. */
export function dropLeftOver(chat: ChatAddress): Heard[] {
  const messages = takeLeftOver(chat)
  seenTo(chat.instanceId, messages)
  return messages
}

/** An answer that comes any later would surprise the customer. */
export const LONGEST_WAIT_MS = 3 * HOUR_MS

/** Whether the assistant is back soon enough to answer what the person who looks after a chat leaves unanswered. */
export const isBackInTime = (chat: ChatAddress): boolean => backAt(chat) - now() <= LONGEST_WAIT_MS

/** Whether a customer waits until a model can read what he has said. */
export const waitsForModel = (chat: ChatAddress): boolean =>
  now() - (leftOverOf(chat).at(-1)?.at ?? 0) < LONGEST_WAIT_MS && isOurTurn(chat)

/** The models are back: gives the chats of an account that have waited for them. */
export function recall(instanceId: string): ChatAddress[] {
  const chats = leftOver.entries(instanceId).map(([chatId]) => ({ instanceId, chatId }))
  const waiting = chats.filter(waitsForModel)
  for (const chat of waiting) recalled.set(chat, true)
  return waiting
}
