import { DAY_MS } from '../../../shared/units.ts'
import { after } from '../../timing.ts'

const MOST_IDS = 50_000

/** The ids of the latest messages, forgotten in heaps: to find the oldest of so many takes longer than to add one. */
export class LatestIds {
  #latest = new Set<string>()
  #earlier = new Set<string>()

  has(id: string): boolean {
    return this.#latest.has(id) || this.#earlier.has(id)
  }

  add(id: string): void {
    if (this.#latest.size >= MOST_IDS) [this.#earlier, this.#latest] = [this.#latest, new Set()]
    this.#latest.add(id)
  }

  delete(id: string): void {
    this.#latest.delete(id)
    this.#earlier.delete(id)
  }
}

/** What the assistant wrote; any other text from the account was written by its owner. */
const sentMessageIds = new LatestIds()

export const hasSentMessagesIds = (id: string): boolean => sentMessageIds.has(id)

export const rememberSent = (id: string): void => sentMessageIds.add(id)

/** WhatsApp delivers none but the latest messages once more. */
const MOST_IDS_OF_A_CHAT = 5

/** Remembers that a message has been answered. A chat's ids are forgotten together, a day after the first. */
export function storeMessageIdTracking(answered: {
  chatId: string
  msgId?: string | null
  messagesIdsAlreadyAnswered: Map<string, string[]>
}): void {
  const { chatId, msgId, messagesIdsAlreadyAnswered } = answered
  if (!msgId) return
  const ids = messagesIdsAlreadyAnswered.get(chatId)
  if (ids) {
    ids.push(msgId)
    if (ids.length > MOST_IDS_OF_A_CHAT) ids.shift()
    return
  }
  messagesIdsAlreadyAnswered.set(chatId, [msgId])
  after(DAY_MS, () => messagesIdsAlreadyAnswered.delete(chatId))
}
