import { LatestMap } from '../../latest-map.ts'
import { knownAs, whenNamed } from './names.ts'

/** Which chat of which account. */
export interface ChatAddress {
  instanceId: string
  chatId: string
}

/** Makes one of what was remembered of a customer while his number was hidden, and of his number. */
type Merge<T> = (hidden: T, numbered: T) => T

/** What is remembered of chats, whichever account they write to, by their ids. */
export class IdMap<T> extends LatestMap<string, T> {
  constructor(mostChats?: number, merge: Merge<T> = (_, numbered) => numbered) {
    super(mostChats)
    whenNamed(({ chatId }, hiddenId) => {
      const hidden = super.get(hiddenId)
      if (hidden === undefined) return
      super.delete(hiddenId)
      const numbered = this.get(chatId)
      this.set(chatId, numbered === undefined ? hidden : merge(hidden, numbered))
    })
  }

  override get(chatId: string): T | undefined {
    return super.get(knownAs(chatId))
  }
  override has(chatId: string): boolean {
    return super.has(knownAs(chatId))
  }
  override set(chatId: string, value: T): this {
    return super.set(knownAs(chatId), value)
  }
  override delete(chatId: string): boolean {
    return super.delete(knownAs(chatId))
  }
}

const maps = new Set<ChatMap<unknown>>()

/**
 * What is remembered of each chat of each account, as far as there is room: the chat that was set longest ago is
 * forgotten first. An account that ends is forgotten everywhere.
 */
export class ChatMap<T> {
  readonly #instances = new Map<string, IdMap<T>>()
  readonly #opens: () => IdMap<T>

  /** The usual number fits all chats of a busy month. */
  constructor(mostChats?: number, merge?: Merge<T>) {
    this.#opens = () => new IdMap(mostChats, merge)
    maps.add(this)
  }

  get({ instanceId, chatId }: ChatAddress): T | undefined {
    return this.#instances.get(instanceId)?.get(chatId)
  }

  has(chat: ChatAddress): boolean {
    return this.get(chat) !== undefined
  }

  set({ instanceId, chatId }: ChatAddress, value: T): void {
    const chats = this.#instances.get(instanceId)
    if (chats) chats.set(chatId, value)
    else this.#instances.set(instanceId, this.#opens().set(chatId, value))
  }

  entries(instanceId: string): [chatId: string, value: T][] {
    return [...(this.#instances.get(instanceId) ?? [])]
  }

  delete({ instanceId, chatId }: ChatAddress): void {
    this.#instances.get(instanceId)?.delete(chatId)
  }

  /** Whoever takes something sees to it: nobody else gets it again. */
  take(chat: ChatAddress): T | undefined {
    const value = this.get(chat)
    this.delete(chat)
    return value
  }

  isEmpty(): boolean {
    return [...this.#instances.values()].every(chats => chats.size === 0)
  }

  deleteInstance(instanceId: string): void {
    this.#instances.get(instanceId)?.clear()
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
