import { LatestMap } from '../../latest-map.ts'

/** Which chat of which account. */
export interface ChatAddress {
  instanceId: string
  chatId: string
}

const maps = new Set<ChatMap<unknown>>()

/**
 * What is remembered of each chat of each account, as far as there is room: the chat that was set longest ago is
 * forgotten first. An account that ends is forgotten everywhere.
 */
export class ChatMap<T> {
  readonly #instances = new Map<string, Map<string, T>>()
  readonly #mostChats: number | undefined

  /** The usual number fits all chats of a busy month. */
  constructor(mostChats?: number) {
    this.#mostChats = mostChats
    maps.add(this)
  }

  get({ instanceId, chatId }: ChatAddress): T | undefined {
    return this.#instances.get(instanceId)?.get(chatId)
  }

  has(chat: ChatAddress): boolean {
    return this.get(chat) !== undefined
  }

  set({ instanceId, chatId }: ChatAddress, value: T): void {
    const chats = this.#instances.get(instanceId) ?? new LatestMap<string, T>(this.#mostChats)
    this.#instances.set(instanceId, chats.set(chatId, value))
  }

  entries(instanceId: string): [chatId: string, value: T][] {
    return [...(this.#instances.get(instanceId) ?? [])]
  }

  delete({ instanceId, chatId }: ChatAddress): void {
    this.#instances.get(instanceId)?.delete(chatId)
  }

  isEmpty(): boolean {
    return [...this.#instances.values()].every(chats => chats.size === 0)
  }

  deleteInstance(instanceId: string): void {
    this.#instances.delete(instanceId)
  }
}

/** What is being done for each chat: none of it is forgotten, and while there is any, no new version starts. */
export class WorkMap<T> extends ChatMap<T> {
  constructor() {
    super(Infinity)
  }
}

export const isAtWork = (): boolean => [...maps].some(map => map instanceof WorkMap && !map.isEmpty())

export function forgetChats(instanceId: string): void {
  for (const map of maps) map.deleteInstance(instanceId)
}
