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
}

/** The application's own messages; any other text from the account was written by its owner. */
const sentMessageIds = new LatestIds()

export const hasSentMessagesIds = (id: string): boolean => sentMessageIds.has(id)

export const rememberSent = (id: string): void => sentMessageIds.add(id)
