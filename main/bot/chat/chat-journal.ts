import { LatestMap } from '../../latest-map.ts'
import { type Journal, journal } from '../../storage/index.ts'
import type { ChatAddress } from './chat-map.ts'
import { knownAs, whenNamed } from './names.ts'

interface Options<T> {
  mostChats?: number
  /** Makes one of what is known of a customer while his number was hidden, and of his number. */
  merge(hidden: T, numbered: T): T
  /** Every account knows the same of a chat. */
  isShared?: boolean
  /** A crash may cost the changes of so long. */
  patienceMs?: number
}

/** A `ChatMap` that the next process finds as this one has left it. `valueFrom` makes a value of what the file holds. */
export class ChatJournal<T> {
  readonly #chats: Journal<T>

  constructor(name: string, valueFrom: (stored: unknown) => T | undefined, { mostChats, merge, ...kept }: Options<T>) {
    this.#chats = journal(name, valueFrom, { newMap: () => new LatestMap(mostChats), ...kept })
    whenNamed((chat, hiddenId) => {
      const hidden = this.#chats.entries(chat.instanceId).get(hiddenId)
      if (hidden === undefined) return
      this.#chats.delete(chat.instanceId, hiddenId)
      const numbered = this.get(chat)
      this.set(chat, numbered === undefined ? hidden : merge(hidden, numbered))
    })
  }

  get({ instanceId, chatId }: ChatAddress): T | undefined {
    return this.#chats.entries(instanceId).get(knownAs(chatId))
  }

  set({ instanceId, chatId }: ChatAddress, value: T): void {
    this.#chats.set(instanceId, knownAs(chatId), value)
  }

  delete({ instanceId, chatId }: ChatAddress): void {
    this.#chats.delete(instanceId, knownAs(chatId))
  }

  entries(instanceId: string): [chatId: string, value: T][] {
    return [...this.#chats.entries(instanceId)]
  }
}
