import { DAY_MS } from '../../shared/units.ts'
import type { Account } from './accounts.ts'
import type { Conversation } from './conversations.ts'

const FORGETS_AFTER_MS = 14 * DAY_MS

/**
 * What a phone says by itself to the latest message of a conversation. What its linked devices write counts where the
 * receiver is new.
 */
export function automaticText(phone: Account, { address, posts }: Conversation): string | undefined {
  const [latest, earlier] = posts.slice(-2).reverse()
  if (address || (latest!.author === phone && (earlier || !latest!.device))) return undefined
  const isNew = !earlier || +latest!.message.at - +earlier.message.at > FORGETS_AFTER_MS
  return phone.absence ?? (isNew ? phone.greeting : undefined)
}
