import * as v from 'valibot'
import { ChatJournal } from './chat-journal.ts'
import { type ChatAddress, ChatMap } from './chat-map.ts'

const MOST_CHATS = 1000

/** Where chats stand in a dialogue. Those that leave it may come back to it, also in the next process. */
export class ResumableMap<T extends { etapa: string }> extends ChatMap<T> {
  readonly name: string
  readonly #latest: ChatJournal<T>

  /** `resumed` makes what the next process can go on with of what this one has left. */
  constructor(name: string, resumed = (left: T) => left) {
    super()
    this.name = name
    const form = v.looseObject({ etapa: v.string() })
    const valueFrom = (stored: unknown) => (v.is(form, stored) ? resumed(stored as object as T) : undefined)
    this.#latest = new ChatJournal(`dialogue-${name}`, valueFrom, {
      mostChats: MOST_CHATS,
      merge: (_hidden, numbered) => numbered,
    })
  }

  override set(chat: ChatAddress, value: T): void {
    super.set(chat, value)
    this.#latest.set(chat, value)
  }

  override delete(chat: ChatAddress): void {
    super.delete(chat)
    this.#latest.delete(chat)
  }

  /** Nobody waits for the chat any more, but it may come back. */
  leaves(chat: ChatAddress): void {
    super.delete(chat)
  }

  /** Where the chat stands, or stood when it left. */
  latest(chat: ChatAddress): T | undefined {
    return this.get(chat) ?? this.#latest.get(chat)
  }

  allLatest(instanceId: string): [chatId: string, value: T][] {
    return this.#latest.entries(instanceId)
  }
}
