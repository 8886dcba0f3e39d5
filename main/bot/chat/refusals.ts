import { DAY_MS } from '../../../shared/units.ts'
import { MessageRefused } from '../../../shared/whatsapp.ts'
import { now } from '../../clock.ts'
import { type ChatAddress, ChatMap } from './chat-map.ts'
import { silentSince } from './facts.ts'

/** When WhatsApp last refused a message to each chat. */
const refusals = new ChatMap<number>()

/** A message to the chat has not gone out. Only a refusal says something about the next one. */
export function sendingFailed(chat: ChatAddress, error: unknown): void {
  if (error instanceof MessageRefused) refusals.set(chat, now())
}

/**
 * Whether WhatsApp refuses what is said in a chat. Every attempt counts against the account, so the next one comes a
 * day later, or when somebody has written there.
 */
export function isRefused(chat: ChatAddress): boolean {
  const refusedAt = refusals.get(chat) ?? 0
  return refusedAt > silentSince(chat) && now() - refusedAt < DAY_MS
}
