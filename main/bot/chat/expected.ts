import { HOUR_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import { settings } from '../../state.ts'
import type { ChatAddress } from './chat-map.ts'
import { keep, keptOf } from './kept.ts'

/** The customer has an appointment, which is over at this time; 0 when he has given it up. */
export const expectCustomer = (chat: ChatAddress, expectedUntil: number): void => keep(chat, { expectedUntil })

/** How long the customer's appointment still lies before him, whichever account knows of it; less than 0 for none. */
const expectedFor = (chatId: string): number =>
  Math.max(0, ...[...settings.keys()].map(instanceId => keptOf({ instanceId, chatId }).expectedUntil ?? 0)) - now()

/** Whether the customer has an appointment before him: he has what he wanted. */
export const isExpected = (chatId: string): boolean => expectedFor(chatId) > 0

const SOON_MS = 3 * HOUR_MS

/** Whether he is on his way to it, or still there. */
export function isComing(chatId: string): boolean {
  const left = expectedFor(chatId)
  return left > -HOUR_MS && left < SOON_MS
}
