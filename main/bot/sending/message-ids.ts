import { DAY_MS } from '../../../shared/units.ts'
import { after } from '../../timing.ts'

const MOST_IDS = 50_000

/** What the assistant wrote; any other text from the account was written by its owner. Ids are forgotten in heaps. */
let sentMessageIds = new Set<string>()
let sentEarlier = new Set<string>()

export const hasSentMessagesIds = (id: string): boolean => sentMessageIds.has(id) || sentEarlier.has(id)

export function rememberSent(id: string): void {
  if (sentMessageIds.size >= MOST_IDS) [sentEarlier, sentMessageIds] = [sentMessageIds, new Set()]
  sentMessageIds.add(id)
}

/** Remembers that a message has been answered. A chat's ids are forgotten together, a day after the first. */
export function storeMessageIdTracking(answered: {
  chatId: string
  msgId?: string | null
  messagesIdsAlreadyAnswered: Map<string, Set<string>>
}): void {
  const { chatId, msgId, messagesIdsAlreadyAnswered } = answered
  if (!msgId) return
  const ids = messagesIdsAlreadyAnswered.get(chatId)
  if (ids) {
    ids.add(msgId)
    return
  }
  messagesIdsAlreadyAnswered.set(chatId, new Set([msgId]))
  after(DAY_MS, () => messagesIdsAlreadyAnswered.delete(chatId))
}
