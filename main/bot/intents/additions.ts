import { MINUTE_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import { delay, inBackground } from '../../timing.ts'
import { type ChatAddress, ChatMap, handToPerson, takenOverAt, WorkMap } from '../chat/index.ts'
import { callStaff } from '../notices/index.ts'
import type { Stage, Turn } from '../turn.ts'
import { isOnlyThanks } from '../words/index.ts'
import { textsOf } from './texts.ts'

/** When each chat was left to the staff. */
const leftAt = new ChatMap<number>()

/** The assistant is silent there until the staff have had their time. */
export function leaveToStaff(customer: ChatAddress): void {
  const at = now()
  leftAt.set(customer, at)
  handToPerson(customer.chatId, at)
}

/** Whether nobody of the shop has written to him since then. */
export const isLeftToStaff = (customer: ChatAddress): boolean =>
  leftAt.has(customer) && leftAt.get(customer) === takenOverAt(customer.chatId)

/** Who has just written more. */
const telling = new WorkMap<true>()

/** The staff hear also what a customer adds before one of them has written to him: "na verdade vamos em 5". */
export const additions: Stage = turn => {
  const isNews = isLeftToStaff(turn) && !telling.has(turn) && !isOnlyThanks(turn.text)
  if (isNews) inBackground('A equipe não soube do que um cliente acrescentou', () => tellsMore(turn))
  return false
}

async function tellsMore(turn: Turn): Promise<void> {
  telling.set(turn, true)
  // Many write several messages in a row.
  await delay(MINUTE_MS)
  telling.delete(turn)
  if (isLeftToStaff(turn)) await callStaff(turn, textsOf(turn.instanceId).hasAdded)
}
