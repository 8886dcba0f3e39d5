import { DAY_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import type { ChatAddress } from './chat-map.ts'
import { keep, keptOf } from './kept.ts'

// What a customer was asked last, and by whom.

/** What somebody wants to know, or to have done: "Digite 1 para confirmar." */
const question =
  /[?？]|(?<!\p{L})(respond[ae]|digite|escrev[ae]|envie|confirme|reply|type|answer|escrib[ae]|envía)(?!\p{L})/iu
export const asksSomething = (words: string): boolean => question.test(words)

/**
 * Notes what the customer reads now: a question, which takes the place of the one before, or none. An answer closes the one that
 * was open, and anything else, such as an offer, overtakes it.
 */
export function noteQuestion(
  chat: ChatAddress,
  { asks, isAnswer, messageId }: { asks?: string; isAnswer?: boolean; messageId?: string },
): void {
  const { asked } = keptOf(chat)
  const last = lastQuestion(chat)
  const before = last?.by === asks ? last?.before : last && { by: last.by, at: last.at }
  const overtaken = asked && !isAnswer ? { ...asked, isOvertaken: true } : undefined
  const current = asks === undefined ? overtaken : { by: asks, at: now(), messageId, before }
  if (current !== asked) keep(chat, { asked: current })
}

/** The question that the customer has read last. */
function lastQuestion(chat: ChatAddress) {
  const { asked } = keptOf(chat)
  return asked?.isOvertaken ? undefined : asked
}

/** Whether the customer read last what this asked him, within a day: only then it is meant by "sim" or "2". */
export function isAsked(chat: ChatAddress, asker: string): boolean {
  const asked = lastQuestion(chat)
  return asked?.by === asker && now() - asked.at < DAY_MS
}

/** Whether he has only read offers and the like since this asked him, within a day: by "10h" he may still answer it. */
export function isOvertaken(chat: ChatAddress, asker: string): boolean {
  const { asked } = keptOf(chat)
  return asked?.isOvertaken === true && asked.by === asker && now() - asked.at < DAY_MS
}

/** Who waits for the answer to what the customer read last. */
export const askerOf = (chat: ChatAddress): string | undefined => lastQuestion(chat)?.by

/** Whether a message asks the question that is open. */
export const isOpenQuestion = (chat: ChatAddress, messageId: string): boolean =>
  lastQuestion(chat)?.messageId === messageId

/** When this asked the customer something, if no more than one other question has come since; 0 for never. */
export function askedBy(chat: ChatAddress, asker: string): number {
  const { asked } = keptOf(chat)
  return [asked, asked?.before].find(question => question?.by === asker)?.at ?? 0
}

/** When the customer got the question that is open; 0 for none. */
export const askedAt = (chat: ChatAddress): number => keptOf(chat).asked?.at ?? 0

/** The customer has not gone into what he was asked last, so that the question before it is open again, as if asked now. */
export function reopenQuestion(chat: ChatAddress): void {
  const { before } = lastQuestion(chat) ?? {}
  if (before && now() - before.at < DAY_MS) keep(chat, { asked: { ...before, at: now() } })
}
