import * as v from 'valibot'
import { LatestMap } from '../../latest-map.ts'
import { type Journal, journal } from '../../storage/index.ts'
import { type ChatAddress, ChatMap } from './chat-map.ts'
import { knownAs, whenNamed } from './names.ts'

const MOST_CHATS = 1000

/** Where chats stand in a dialogue. Those that leave it may come back to it, also in the next process. */
export class ResumableMap<T extends { etapa: string }> extends ChatMap<T> {
  readonly name: string
  readonly #latest: Journal<T>

  /** `resumed` makes what the next process can go on with of what this one has left. */
  constructor(name: string, resumed = (left: T) => left) {
    super()
    this.name = name
    const form = v.looseObject({ etapa: v.string() })
    this.#latest = journal(
      `dialogue-${name}`,
      stored => (v.is(form, stored) ? resumed(stored as object as T) : undefined),
      () => new LatestMap<string, T>(MOST_CHATS),
    )
    whenNamed((chat, hiddenId) => {
      const hidden = this.#latest.entries(chat.instanceId).get(hiddenId)
      if (!hidden) return
      this.#note(chat.instanceId, hiddenId)
      if (!this.latest(chat)) this.#note(chat.instanceId, chat.chatId, hidden)
    })
  }

  #note(instanceId: string, chatId: string, value?: T): void {
    const chats = this.#latest.entries(instanceId)
    if (value) chats.set(chatId, value)
    else if (!chats.delete(chatId)) return
    this.#latest.changed(instanceId, [chatId])
  }

  override set(chat: ChatAddress, value: T): void {
    super.set(chat, value)
    this.#note(chat.instanceId, knownAs(chat.chatId), value)
  }

  override delete(chat: ChatAddress): void {
    super.delete(chat)
    this.#note(chat.instanceId, knownAs(chat.chatId))
  }

  /** Nobody waits for the chat any more, but it may come back. */
  leaves(chat: ChatAddress): void {
    super.delete(chat)
  }

  /** Where the chat stands, or stood when it left. */
  latest({ instanceId, chatId }: ChatAddress): T | undefined {
    return this.#latest.entries(instanceId).get(knownAs(chatId))
  }

  allLatest(instanceId: string): [chatId: string, value: T][] {
    return [...this.#latest.entries(instanceId)]
  }
}
