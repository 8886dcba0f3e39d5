import { HOUR_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import { LatestMap } from '../../latest-map.ts'
import { settings } from '../../state.ts'
import { EVERY_ACCOUNT, journal } from '../../storage/index.ts'
import type { ChatAddress } from './chat-map.ts'
import { knownAs, whenNamed } from './names.ts'

/** Until somebody writes the word that switches the assistant on. Unlike `Infinity`, a file can hold it. */
const UNTIL_WORD = Number.MAX_SAFE_INTEGER

/** Those of years: a chat that was switched off by word stays so. */
const MOST_CHATS = 100_000

/** The computer is off at night, and in the morning the chats are still with whom they were. */
const file = journal(
  'taken-over',
  stored => (typeof stored === 'number' ? stored : undefined),
  () => new LatestMap<string, number>(MOST_CHATS),
  true,
)

/** When a person last wrote in a chat that he looks after, in milliseconds since 1970; the same at every account. */
const excludedNumbersByIntervention = () => file.entries(EVERY_ACCOUNT)

const keep = (...chatIds: string[]): void => file.changed(EVERY_ACCOUNT, chatIds)

/** Leaves a chat to a person, who wrote there at this time; without one until the assistant is switched on by word. */
export function addExcludedNumbersByIntervention(chatId: string, wroteAt = UNTIL_WORD): void {
  const chats = excludedNumbersByIntervention()
  const id = knownAs(chatId)
  chats.set(id, Math.max(wroteAt, chats.get(id) ?? 0))
  keep(id)
}

export function deleteExcludedNumbersByIntervention(chatId: string): void {
  const id = knownAs(chatId)
  if (excludedNumbersByIntervention().delete(id)) keep(id)
}

whenNamed(({ chatId }, hiddenId) => {
  const chats = excludedNumbersByIntervention()
  const wroteAt = chats.get(hiddenId)
  if (wroteAt === undefined) return
  addExcludedNumbersByIntervention(chatId, wroteAt)
  chats.delete(hiddenId)
  keep(hiddenId)
})

/** Whether a person looks after the chat now, or has written there since the given time. */
export function hasExcludedNumbersByIntervention({ instanceId, chatId }: ChatAddress, since = Infinity): boolean {
  const latest = excludedNumbersByIntervention().get(knownAs(chatId))
  if (latest === undefined) return false
  const hours = Number(settings.get(instanceId)?.HORAS_PARA_REATIVAR_IA) || 0
  return latest >= since || now() < latest + hours * HOUR_MS
}
