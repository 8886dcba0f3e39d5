import * as v from 'valibot'
import type { WaMessage } from '../../../shared/whatsapp.ts'
import { journal } from '../../storage/index.ts'
import { newMessageId } from '../../whatsapp/client/index.ts'
import type { ChatAddress } from './chat-map.ts'

const text = v.string()

/** What somebody is in the middle of saying. */
const speech = v.union([
  /** Texts, one after another, and how many of them have gone out. */
  v.object({ texts: v.array(text), said: v.number() }),
  v.object({ filePath: text, caption: text }),
  v.object({ spoken: text, messageId: v.nullish(text) }),
])
export type Speech = v.InferOutput<typeof speech>

const unsaidForm = v.object({
  chatId: text,
  since: v.number(),
  /** The messages that it answers. */
  ids: v.array(text),
  speech,
  manner: v.record(text, v.unknown()),
})
export type Unsaid = v.InferOutput<typeof unsaidForm>

/** What each answer under way still has to say, by the first message that it answers. */
const unsaid = journal('answers', stored => (v.is(unsaidForm, stored) ? stored : undefined))

export const allUnsaid = (instanceId: string): Unsaid[] => [...unsaid.entries(instanceId).values()]

/** The answer to some of a chat's messages. The next process ends it where a crash cuts it off. */
export class Answer {
  readonly #instanceId: string
  readonly #chatId: string
  readonly #ids: string[]
  readonly #begins: () => void
  readonly #contents: string[] = []
  #hasBegun = false

  constructor({ instanceId, chatId }: ChatAddress, keys: WaMessage['key'][], begins: () => void) {
    this.#instanceId = instanceId
    this.#chatId = chatId
    this.#ids = keys.map(({ id }) => id!)
    this.#begins = begins
  }

  /** The id of its next message with such a content. The same answer gives the same ids again, so that it arrives once. */
  idOf(content: string): string {
    const times = this.#contents.filter(earlier => earlier === content).length
    this.#contents.push(content)
    return newMessageId(`${this.#ids[0]} ${times} ${content}`)
  }

  begins(): void {
    if (this.#hasBegun) return
    this.#hasBegun = true
    this.#begins()
  }

  /** Only the owner can answer: his phone goes on showing the messages as unread. */
  leaveToOwner(): void {
    this.#hasBegun = true
  }

  /** Notes what is left to say, should the process end now. */
  keeps(speech: Speech, since: number, manner: object): void {
    const entry = { chatId: this.#chatId, since, ids: this.#ids, speech, manner: { ...manner } }
    unsaid.set(this.#instanceId, this.#ids[0]!, entry)
  }

  /** Nothing of it is left. */
  ends(): void {
    unsaid.delete(this.#instanceId, this.#ids[0]!)
  }
}
