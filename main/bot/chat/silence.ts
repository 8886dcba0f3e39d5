import { MINUTE_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import { delay } from '../../timing.ts'
import type { ChatAddress } from './chat-map.ts'
import { saidAt, silentSince } from './conversation.ts'
import type { Line } from './line.ts'

/**
 * Waits until nobody has written in a chat for so long, neither the customer nor the shop, or until nobody awaits it any more.
 * What was written during a drop counts, and an answer that came late.
 */
export async function silence(
  chat: ChatAddress & { line: Line },
  milliseconds: number,
  isAwaited: () => boolean,
): Promise<void> {
  let left = milliseconds
  while (left > 0 && isAwaited()) {
    await delay(left)
    while (isAwaited() && !chat.line.isUpToDate) await delay(MINUTE_MS)
    left = Math.max(silentSince(chat), saidAt(chat)) + milliseconds - now()
  }
}
