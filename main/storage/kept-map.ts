import { existsSync, mkdirSync } from 'node:fs'
import { dirname, join } from 'node:path'
import * as v from 'valibot'
import { LatestMap } from '../latest-map.ts'
import { isOutOfReach, replaceFile } from './files.ts'
import { keepUnreadable, readJson } from './json.ts'
import { applicationFolderPath, getChatsFolder } from './paths.ts'

interface Options {
  /** A change is written at once, and what follows it so much later: a crash may cost that. */
  pauseMs: number
  mostEntries?: number
}

/** Each attempt at a file that something else holds takes a second, in which nothing else happens. */
const PAUSE_AFTER_FAILURE_MS = 10_000

/** A map in memory that a whole file follows, so that the next process finds it. */
export class KeptMap<V> extends LatestMap<string, V> {
  readonly #path: string
  readonly #pauseMs: number
  /** Set while a change waits to be written with those that follow it. */
  #pause?: NodeJS.Timeout
  #isBehind = false

  /** Raises while something else holds the file: nobody may go on without it, nor replace it. */
  constructor(path: string, form: v.GenericSchema<V>, { pauseMs, mostEntries = Infinity }: Options) {
    super(mostEntries)
    this.#path = path
    this.#pauseMs = pauseMs
    for (const [key, value] of entriesIn(path, form)) super.set(key, value)
  }

  override set(key: string, value: V): this {
    super.set(key, value)
    this.#changed()
    return this
  }

  override delete(key: string): boolean {
    const isGone = super.delete(key)
    if (isGone) this.#changed()
    return isGone
  }

  /** Writes what still waits. */
  close(): void {
    clearTimeout(this.#pause)
    this.#pause = undefined
    if (this.#isBehind) this.#write()
  }

  #changed(): void {
    this.#isBehind = true
    if (!this.#pause) this.#follow()
  }

  #follow(): void {
    this.#write()
    const catchUp = () => {
      this.#pause = undefined
      if (this.#isBehind) this.#follow()
    }
    this.#pause = setTimeout(catchUp, this.#isBehind ? PAUSE_AFTER_FAILURE_MS : this.#pauseMs).unref()
  }

  #write(): void {
    try {
      makeFolderFor(this.#path)
      replaceFile(this.#path, JSON.stringify([...this]))
      this.#isBehind = false
    } catch (error) {
      // Where the folder has gone, so has the account.
      this.#isBehind = isOutOfReach(error)
      if (this.#isBehind) console.error(`❌ ${this.#path} não pôde ser gravado:`, (error as Error).message)
    }
  }
}

/** The folder around it is not made anew: its account may have been deleted. */
function makeFolderFor(path: string): void {
  if (!existsSync(dirname(path))) mkdirSync(dirname(path), { mode: 0o700 })
}

const entries = v.array(v.tuple([v.string(), v.unknown()]))

function entriesIn<V>(path: string, form: v.GenericSchema<V>): [string, V][] {
  const stored = contentOf(path)
  if (stored === undefined) return []
  if (v.is(entries, stored)) return stored.filter((entry): entry is [string, V] => v.is(form, entry[1]))
  keepUnreadable(path)
  return []
}

/** Nothing without a file, and null for one that holds no JSON. */
function contentOf(path: string): unknown {
  if (!existsSync(path)) return undefined
  try {
    return readJson(path)
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code) throw error
    return null
  }
}

const openers: ((instanceId: string) => unknown)[] = []
const closers: ((instanceId: string) => void)[] = []

/** Makes what gives each account its own map of this name. */
export function accountMaps<V>(
  name: string,
  form: v.GenericSchema<V>,
  options: Options,
): (instanceId: string) => KeptMap<V> {
  const maps = new Map<string, KeptMap<V>>()
  function mapOf(instanceId: string): KeptMap<V> {
    const map = maps.get(instanceId) ?? new KeptMap(join(getChatsFolder(instanceId), name), form, options)
    maps.set(instanceId, map)
    return map
  }
  openers.push(mapOf)
  closers.push(instanceId => {
    maps.get(instanceId)?.close()
    maps.delete(instanceId)
  })
  return mapOf
}

/** Makes what gives the one map of this name that all accounts share. */
export function sharedMap<V>(name: string, form: v.GenericSchema<V>, options: Options): () => KeptMap<V> {
  let map: KeptMap<V> | undefined
  function open(): KeptMap<V> {
    map ??= new KeptMap(join(applicationFolderPath(), name), form, options)
    return map
  }
  openers.push(open)
  closers.push(() => map?.close())
  return open
}

/** Reads all maps of an account; raises while something else holds one of their files. */
export function openMaps(instanceId: string): void {
  for (const open of openers) open(instanceId)
}

/** Writes what still waits, and forgets an account's maps: they are read anew from what its folder holds then. */
export function closeMaps(instanceId: string): void {
  for (const close of closers) close(instanceId)
}
