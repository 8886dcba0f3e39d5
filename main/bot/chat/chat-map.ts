import { LatestMap } from '../../latest-map.ts'

/** Which chat of which account. */
export interface ChatAddress {
  instanceId: string
  chatId: string
}

const maps = new Set<ChatMap<unknown>>()

/** What is remembered of each chat of each account, as far as there is room for it, and until the account ends. */
export class ChatMap<T> {
  readonly #accounts = new Map<string, LatestMap<string, T>>()
  readonly #mostChats?: number

  /** The usual number fits all chats of a busy month. */
  constructor(mostChats?: number) {
    this.#mostChats = mostChats
    maps.add(this)
  }

  get({ instanceId, chatId }: ChatAddress): T | undefined {
    return this.#accounts.get(instanceId)?.get(chatId)
  }

  has(chat: ChatAddress): boolean {
    return this.get(chat) !== undefined
  }

  set({ instanceId, chatId }: ChatAddress, value: T): void {
    const chats = this.#accounts.get(instanceId) ?? new LatestMap(this.#mostChats)
    this.#accounts.set(instanceId, chats.set(chatId, value))
  }

  delete({ instanceId, chatId }: ChatAddress): void {
    this.#accounts.get(instanceId)?.delete(chatId)
  }

  /** Gives a value to somebody who sees to it: nobody else gets it again. */
  take(chat: ChatAddress): T | undefined {
    const value = this.get(chat)
    this.delete(chat)
    return value
  }

  entries(instanceId: string): [chatId: string, value: T][] {
    return [...(this.#accounts.get(instanceId) ?? [])]
  }

  values(): T[] {
    return [...this.#accounts.values()].flatMap(chats => [...chats.values()])
  }

  deleteInstance(instanceId: string): void {
    this.#accounts.delete(instanceId)
  }
}

export function forgetChats(instanceId: string): void {
  for (const map of maps) map.deleteInstance(instanceId)
}
