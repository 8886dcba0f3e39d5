import * as v from 'valibot'
import { HOUR_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import { settings } from '../../state.ts'
import { EVERY_ACCOUNT, keptFile } from '../../storage/index.ts'
import { ChatJournal } from './chat-journal.ts'
import type { ChatAddress } from './chat-map.ts'
import { latestWords } from './latest-words.ts'
import { asksSomething } from './questions.ts'

/** Until somebody writes the word that switches the assistant on. Unlike `Infinity`, a file can hold it. */
const UNTIL_WORD = Number.MAX_SAFE_INTEGER

/** Those of years: a chat that was switched off by word stays so. */
const MOST_CHATS = 100_000

/**
 * When a person last wrote in a chat that he looks after, in milliseconds since 1970. The computer is off at night, and in
 * the morning the chats are still with whom they were.
 */
const excludedNumbersByIntervention = new ChatJournal<number>(
  'taken-over',
  stored => (typeof stored === 'number' ? stored : undefined),
  { mostChats: MOST_CHATS, merge: Math.max, isShared: true },
)

const chatOf = (chatId: string): ChatAddress => ({ instanceId: EVERY_ACCOUNT, chatId })

/** Leaves a chat to a person, who wrote there at this time; without one until the assistant is switched on by word. */
export function addExcludedNumbersByIntervention(chatId: string, wroteAt = UNTIL_WORD): void {
  const chat = chatOf(chatId)
  excludedNumbersByIntervention.set(chat, Math.max(wroteAt, excludedNumbersByIntervention.get(chat) ?? 0))
}

export const deleteExcludedNumbersByIntervention = (chatId: string): void =>
  excludedNumbersByIntervention.delete(chatOf(chatId))

/** Whether a person looks after the chat now, or has written there since the given time. */
export function hasExcludedNumbersByIntervention({ instanceId, chatId }: ChatAddress, since = Infinity): boolean {
  const latest = excludedNumbersByIntervention.get(chatOf(chatId))
  return latest !== undefined && (latest >= since || now() < endOfPersonsTime(instanceId, latest))
}

/** Whether he has yet to answer what the person who looks after him has asked: he may see it in some hours. */
export function isAskedByPerson(chat: ChatAddress): boolean {
  if (!hasExcludedNumbersByIntervention(chat)) return false
  const last = latestWords(chat).findLast(({ isUnasked }) => !isUnasked)
  return last?.by === 'shop' && asksSomething(last.words)
}

/** When a chat was last taken over, in milliseconds since 1970. */
export const takenOverAt = (chatId: string): number | undefined => excludedNumbersByIntervention.get(chatOf(chatId))

/** Until when a customer is the person's who wrote to him, or was called, at this time: the owner has chosen the hours. */
export function endOfPersonsTime(instanceId: string, since: number): number {
  const hours = Number(settings.get(instanceId)?.HORAS_PARA_REATIVAR_IA) || 0
  return since + hours * HOUR_MS
}

/** When the assistant is back in a chat that a person looks after, in milliseconds since 1970. */
export const backAt = ({ instanceId, chatId }: ChatAddress): number =>
  endOfPersonsTime(instanceId, takenOverAt(chatId) ?? 0)

/** Where version 4.0.0 has kept them. */
const earlier = keptFile('taken-over.json', v.array(v.tuple([v.string(), v.number()])))

/** An update hands no chat back to the assistant, least of all those that were switched off by word. */
export function adoptTakeOvers(): void {
  for (const [chatId, wroteAt] of earlier.read() ?? []) addExcludedNumbersByIntervention(chatId, wroteAt)
  earlier.remove()
}
