import { DAY_MS } from '../../../shared/units.ts'
import { MessageRefused } from '../../../shared/whatsapp.ts'
import { now } from '../../clock.ts'
import { type ChatAddress, ChatMap } from './chat-map.ts'
import { silentSince } from './facts.ts'

/** When WhatsApp last refused a message to each chat, and when the next one may be tried. */
const refusals = new ChatMap<{ at: number; until: number }>()

/** A message to the chat has not gone out. Only a refusal says something about the next one. */
export function sendingFailed(chat: ChatAddress, error: unknown): void {
  if (!(error instanceof MessageRefused)) return
  const { until = Infinity } = error.limit ?? {}
  refusals.set(chat, { at: now(), until: Math.min(until, now() + DAY_MS) })
}

/**
 * Whether WhatsApp refuses what is said in a chat. Every attempt counts against the account, so the next one comes a
 * day later, or when the account's limit has ended or somebody has written there.
 */
export function isRefused(chat: ChatAddress): boolean {
  const refusal = refusals.get(chat)
  return refusal !== undefined && refusal.at > silentSince(chat) && now() < refusal.until
}
