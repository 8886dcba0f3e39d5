import { SECOND_MS } from '../../shared/units.ts'

/** An attempt at a file that something else holds takes a second, in which nothing else happens. */
const PAUSE_AFTER_FAILURE_MS = 10_000

/** Has a file follow what memory holds. */
export class Follower {
  readonly #path: string
  readonly #write: () => void
  readonly #pauseMs: number
  /** Set while a change waits to be written with those that follow it. */
  #pause?: NodeJS.Timeout
  /** Memory holds what the file does not. */
  isBehind = false

  constructor(path: string, write: () => void, pauseMs = SECOND_MS) {
    this.#path = path
    this.#write = write
    this.#pauseMs = pauseMs
  }

  /** Writes a change at once, and those that come soon after it together. What the disk refuses is tried again. */
  changed(): void {
    this.isBehind = true
    if (this.#pause) return
    this.write()
    const catchUp = () => {
      this.#pause = undefined
      if (this.isBehind) this.changed()
    }
    this.#pause = setTimeout(catchUp, this.isBehind ? PAUSE_AFTER_FAILURE_MS : this.#pauseMs).unref()
  }

  /** Writes what memory holds now. False where the disk refuses it. */
  write(): boolean {
    try {
      this.#write()
      this.isBehind = false
      return true
    } catch (error) {
      const { code, message } = error as NodeJS.ErrnoException
      // The account has gone with its folder.
      if (code === 'ENOENT') this.isBehind = false
      else console.error(`❌ ${this.#path} não pôde ser gravado:`, message)
      return false
    }
  }

  /** Writes what still waits. */
  close(): void {
    clearTimeout(this.#pause)
    this.#pause = undefined
    if (this.isBehind) this.write()
  }
}
