import { HOUR_MS } from '../../../../shared/units.ts'
import { now } from '../../../clock.ts'
import { type ChatAddress, ChatMap } from '../../chat/index.ts'
import type { Turn } from '../../turn.ts'

const MOST_WRONG = 5

/** The times at which each chat typed a wrong password. The right one lets somebody write to anybody as the shop. */
const failures = new ChatMap<number[]>()

const latestFailures = (chat: ChatAddress): number[] =>
  (failures.get(chat) ?? []).filter(failedAt => now() - failedAt < HOUR_MS)

/** A chat that has typed too many wrong passwords within an hour has to wait. */
export const isBarred = (chat: ChatAddress): boolean => latestFailures(chat).length >= MOST_WRONG

/** Without a password in the settings nobody has typed the right one. */
export function holdsPassword({ settings, text }: Turn): boolean {
  const password = settings.SENHA_DISPARO_IA.trim().toLowerCase()
  return password !== '' && text.trim() === password
}

export function countWrongPassword(chat: ChatAddress): void {
  failures.set(chat, [...latestFailures(chat), now()])
  if (isBarred(chat)) console.warn(`🔒 ${chat.chatId} errou a senha das campanhas ${MOST_WRONG} vezes`)
}
