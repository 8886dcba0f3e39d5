import * as v from 'valibot'
import { HOUR_MS } from '../../../shared/units.ts'
import { settings } from '../../state.ts'
import { keptFile } from '../../storage/index.ts'
import { inBackground } from '../../timing.ts'
import { type ChatAddress, IdMap } from './chat-map.ts'

/** Until somebody writes the word that switches the assistant on. Unlike `Infinity`, a file can hold it. */
const UNTIL_WORD = Number.MAX_SAFE_INTEGER

/** The computer is off at night, and in the morning the chats are still with whom they were. */
const file = keptFile('taken-over.json', v.array(v.tuple([v.string(), v.number()])))

/** When a person last wrote in a chat that he looks after, in milliseconds since 1970; the same at every account. */
let excludedNumbersByIntervention: IdMap<number> | undefined

/** Leaves a chat to a person, who wrote there at this time; without one until the assistant is switched on by word. */
export function addExcludedNumbersByIntervention(chatId: string, wroteAt = UNTIL_WORD): void {
  const latest = Math.max(wroteAt, takenOver().get(chatId) ?? 0)
  takenOver().set(chatId, latest)
  keep()
}

export function deleteExcludedNumbersByIntervention(chatId: string): void {
  if (takenOver().delete(chatId)) keep()
}

/** Whether a person looks after the chat now, or has written there since the given time. */
export function hasExcludedNumbersByIntervention({ instanceId, chatId }: ChatAddress, since = Infinity): boolean {
  const latest = takenOver().get(chatId)
  if (latest === undefined) return false
  const hours = Number(settings.get(instanceId)?.HORAS_PARA_REATIVAR_IA) || 0
  return latest >= since || Date.now() < latest + hours * HOUR_MS
}

function takenOver(): Map<string, number> {
  if (!excludedNumbersByIntervention) {
    excludedNumbersByIntervention = new IdMap(Infinity, Math.max)
    for (const [chatId, wroteAt] of file.read() ?? []) excludedNumbersByIntervention.set(chatId, wroteAt)
  }
  return excludedNumbersByIntervention
}

function keep(): void {
  const isWithPerson = ([chatId]: [string, number]) =>
    [...settings.keys()].some(instanceId => hasExcludedNumbersByIntervention({ instanceId, chatId }))
  const chats = [...takenOver()].filter(isWithPerson)
  inBackground('Conversas assumidas por pessoas não gravadas', () => file.write(chats))
}
