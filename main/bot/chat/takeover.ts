import * as v from 'valibot'
import { HOUR_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import { settings } from '../../state.ts'
import { sharedMap } from '../../storage/index.ts'
import type { ChatAddress } from './chat-map.ts'

/** Stands for a take-over that only the activation word ends. Unlike `Infinity`, a file can hold it. */
const UNTIL_WORD = Number.MAX_SAFE_INTEGER

/** Chats that were switched off by word stay so for years. */
const MOST_CHATS = 100_000

/** The time of a person's latest message in each chat that he looks after, in milliseconds since 1970. */
const excludedNumbersByIntervention = sharedMap('taken-over.json', v.number(), { mostEntries: MOST_CHATS })

/** Leaves a chat to a person who wrote there at this time; without a time, until the activation word. */
export function addExcludedNumbersByIntervention(chatId: string, wroteAt = UNTIL_WORD): void {
  excludedNumbersByIntervention().set(chatId, Math.max(wroteAt, excludedNumbersByIntervention().get(chatId) ?? 0))
}

export const deleteExcludedNumbersByIntervention = (chatId: string): unknown =>
  excludedNumbersByIntervention().delete(chatId)

/** Whether a person looks after the chat: for as long as the owner wants, from that person's latest message on. */
export function hasExcludedNumbersByIntervention({ instanceId, chatId }: ChatAddress): boolean {
  const wroteAt = excludedNumbersByIntervention().get(chatId)
  if (wroteAt === undefined) return false
  const hours = Number(settings.get(instanceId)?.HORAS_PARA_REATIVAR_IA) || 0
  return now() < wroteAt + hours * HOUR_MS
}
