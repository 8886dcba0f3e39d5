import { HOUR_MS } from '../../../shared/units.ts'
import { settings } from '../../state.ts'

/** Until somebody writes the word that switches the assistant on. Unlike `Infinity`, a file can hold it. */
const UNTIL_WORD = Number.MAX_SAFE_INTEGER

/** When a person last wrote in a chat that he looks after, in milliseconds since 1970; the same at every account. */
const excludedNumbersByIntervention = new Map<string, number>()

/** Leaves a chat to a person, who wrote there at this time; without one until the assistant is switched on by word. */
export function addExcludedNumbersByIntervention(chatId: string, wroteAt = UNTIL_WORD): void {
  const latest = Math.max(wroteAt, excludedNumbersByIntervention.get(chatId) ?? 0)
  excludedNumbersByIntervention.set(chatId, latest)
}

export const chatsTakenOver = (): [chatId: string, wroteAt: number][] => [...excludedNumbersByIntervention]

export function deleteExcludedNumbersByIntervention(chatId: string): void {
  excludedNumbersByIntervention.delete(chatId)
}

/** Whether a person looks after the chat now, or has written there since the given time. */
export function hasExcludedNumbersByIntervention(instanceId: string, chatId: string, since = Infinity): boolean {
  const latest = excludedNumbersByIntervention.get(chatId)
  if (latest === undefined) return false
  const hours = Number(settings.get(instanceId)?.HORAS_PARA_REATIVAR_IA) || 0
  return latest >= since || Date.now() < latest + hours * HOUR_MS
}
