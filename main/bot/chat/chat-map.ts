import { LatestMap } from '../../latest-map.ts'

/** A chat of an account. */
export interface ChatAddress {
  instanceId: string
  chatId: string
}

const maps = new Set<ChatMap<unknown>>()

/** Something about each chat of each account, until the account ends. Chats that are silent for long make room. */
export class ChatMap<T> {
  readonly #accounts = new Map<string, LatestMap<string, T>>()
  readonly #mostChats?: number

  /** By default there is room for all chats of a busy month. */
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

  /** Gives a value and forgets it. */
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
