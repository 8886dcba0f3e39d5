const maps = new Set<ChatMap<unknown>>()

/** What is remembered of each chat of each account. An account that ends is forgotten everywhere. */
export class ChatMap<T> {
  readonly #instances = new Map<string, Map<string, T>>()
  readonly #mostChats: number

  /** An account with more chats than `mostChats` forgets the one that came first. */
  constructor(mostChats = Infinity) {
    this.#mostChats = mostChats
    maps.add(this)
  }

  get(instanceId: string, chatId: string): T | undefined {
    return this.#instances.get(instanceId)?.get(chatId)
  }

  has(instanceId: string, chatId: string): boolean {
    return this.get(instanceId, chatId) !== undefined
  }

  set(instanceId: string, chatId: string, value: T): void {
    const chats = this.#instances.get(instanceId)
    if (!chats) {
      this.#instances.set(instanceId, new Map([[chatId, value]]))
      return
    }
    chats.set(chatId, value)
    if (chats.size > this.#mostChats) chats.delete(chats.keys().next().value!)
  }

  entries(instanceId: string): [chatId: string, value: T][] {
    return [...(this.#instances.get(instanceId) ?? [])]
  }

  delete(instanceId: string, chatId: string): void {
    this.#instances.get(instanceId)?.delete(chatId)
  }

  isEmpty(): boolean {
    return [...this.#instances.values()].every(chats => chats.size === 0)
  }

  deleteInstance(instanceId: string): void {
    this.#instances.delete(instanceId)
  }
}

/** What is being done for each chat; while there is any, no new version starts. */
export class WorkMap<T> extends ChatMap<T> {}

export const isAtWork = (): boolean => [...maps].some(map => map instanceof WorkMap && !map.isEmpty())

export function forgetChats(instanceId: string): void {
  for (const map of maps) map.deleteInstance(instanceId)
}
