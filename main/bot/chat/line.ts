import { MessageRefused, type WaSession } from '../../../shared/whatsapp.ts'
import { closeMaps } from '../../storage/index.ts'
import { after, delay } from '../../timing.ts'
import { forgetChats } from './chat-map.ts'

const PAUSE_AFTER_FAILURE_MS = 1000
const CATCHING_UP_MS = 30_000
/** What WhatsApp has handed over still has to be deciphered. */
const DECIPHERING_MS = 1000

/** An account's way to its customers, through all the sessions that it opens. It ends with the account's pairing. */
export class Line {
  #open = Promise.withResolvers<WaSession>()
  /** Lets go of what is under way when the open session is gone: nobody waits for an answer on it. */
  #givingUp = new Set<(error: Error) => void>()
  #isOver = false
  #read = Promise.withResolvers<void>()

  /** The session to send through; none during a drop. */
  session?: WaSession
  /** What customers and the owner wrote while it was away has been read. */
  isRead = false

  constructor() {
    for (const { promise } of [this.#open, this.#read]) promise.catch(() => {})
  }

  opens(session: WaSession): void {
    if (this.session) this.drops()
    this.session = session
    this.#open.resolve(session)
    after(CATCHING_UP_MS, () => this.#hasRead(session))
  }

  /** WhatsApp has handed over what it kept for the account, perhaps before the session counts as open. */
  async hasFetched(session: WaSession): Promise<void> {
    await this.whenOpen()
    await delay(DECIPHERING_MS)
    this.#hasRead(session)
  }

  #hasRead(session: WaSession): void {
    if (session !== this.session || this.isRead) return
    this.isRead = true
    this.#read.resolve()
  }

  drops(): void {
    if (!this.session) return
    this.session = undefined
    if (this.isRead) this.#read = Promise.withResolvers()
    this.#read.promise.catch(() => {})
    this.isRead = false
    for (const giveUp of this.#givingUp) giveUp(new Error('A conexão com o WhatsApp caiu'))
    this.#open = Promise.withResolvers()
    this.#open.promise.catch(() => {})
  }

  ends(): void {
    this.drops()
    this.#isOver = true
    for (const awaited of [this.#open, this.#read]) {
      awaited.reject(new Error('A conta não está mais conectada a este aparelho'))
    }
  }

  /** Resolves when there is a session to send through. */
  async whenOpen(): Promise<void> {
    await this.#open.promise
  }

  /** Resolves when nothing that was written while it was away is unknown any more. */
  async whenRead(): Promise<void> {
    await this.#read.promise
  }

  /** Does something with the account's session. Where the line breaks on the way, it is done again once it is back. */
  async through<T>(work: (session: WaSession) => Promise<T>): Promise<T> {
    const session = await this.#open.promise
    try {
      return await this.#untilDrop(work(session))
    } catch (error) {
      if (error instanceof MessageRefused || this.#isOver || (session === this.session && session.isConnected()))
        throw error
      await delay(PAUSE_AFTER_FAILURE_MS)
      return this.through(work)
    }
  }

  #untilDrop<T>(work: Promise<T>): Promise<T> {
    return new Promise((resolve, reject) => {
      this.#givingUp.add(reject)
      work.then(resolve, reject).finally(() => this.#givingUp.delete(reject))
    })
  }
}

const lines = new Map<string, Line>()

export function lineOf(instanceId: string): Line {
  const line = lines.get(instanceId) ?? new Line()
  lines.set(instanceId, line)
  return line
}

/** The account answers nobody any more; the next one that is paired here begins anew. */
export function lineEnded(instanceId: string): void {
  lines.get(instanceId)?.ends()
  lines.delete(instanceId)
  forgetChats(instanceId)
  closeMaps(instanceId)
}
