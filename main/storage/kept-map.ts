import { existsSync, mkdirSync } from 'node:fs'
import { dirname } from 'node:path'
import * as v from 'valibot'
import { LatestMap } from '../latest-map.ts'
import { replaceFile } from './files.ts'
import { Follower } from './follower.ts'
import { contentOf, keepUnreadable } from './json.ts'

export interface MapOptions {
  /** The least time between two writings, a second as a rule. A crash may cost what has changed in it. */
  pauseMs?: number
  mostEntries?: number
}

/** A map in memory that a whole file follows, so that the next process finds it. */
export class KeptMap<V> extends LatestMap<string, V> {
  readonly #file: Follower

  /** Raises while something else holds the file: nobody may go on without it, nor replace it. */
  constructor(path: string, form: v.GenericSchema<V>, { pauseMs, mostEntries = Infinity }: MapOptions = {}) {
    super(mostEntries)
    const write = () => {
      makeFolderFor(path)
      replaceFile(path, JSON.stringify([...this]))
    }
    this.#file = new Follower(path, write, pauseMs)
    for (const [key, value] of entriesIn(path, form)) super.set(key, value)
  }

  override set(key: string, value: V): this {
    super.set(key, value)
    this.#file.changed()
    return this
  }

  override delete(key: string): boolean {
    const isGone = super.delete(key)
    if (isGone) this.#file.changed()
    return isGone
  }

  override clear(): void {
    super.clear()
    this.#file.changed()
  }

  /** Writes what still waits. */
  close(): void {
    this.#file.close()
  }
}

/** The folder around it is not made anew: its account may have been deleted. */
function makeFolderFor(path: string): void {
  if (!existsSync(dirname(path))) mkdirSync(dirname(path), { mode: 0o700 })
}

const entries = v.array(v.tuple([v.string(), v.unknown()]))

function entriesIn<V>(path: string, form: v.GenericSchema<V>): [string, V][] {
  const stored = contentOf(path) ?? []
  if (v.is(entries, stored)) return stored.filter((entry): entry is [string, V] => v.is(form, entry[1]))
  keepUnreadable(path)
  return []
}
