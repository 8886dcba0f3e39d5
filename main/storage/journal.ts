import { appendFileSync, closeSync, mkdirSync, openSync, readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { after, type Timer } from '../timing.ts'
import { insist, isOutOfReach, replaceFile } from './files.ts'
import { applicationFolderPath, getChatsFolder } from './paths.ts'

/** A map for each account that outlasts whatever ends the process. A change costs microseconds, whatever the map's size. */
export interface Journal<V> {
  entries(instanceId: string): ReadonlyMap<string, V>
  set(instanceId: string, key: string, value: V): void
  /** Whether there was such an entry. */
  delete(instanceId: string, key: string): boolean
}

/** No account is called so. */
export const EVERY_ACCOUNT = ''

const closers: ((instanceId: string) => void)[] = []

/** Writes what still waits, and forgets an account's maps: who asks for them again gets what is in its folder then. */
export function closeJournals(instanceId: string): void {
  for (const close of closers) close(instanceId)
}

const readers: ((instanceId: string) => void)[] = []

/**
 * Raises as long as something else holds what the last process has left of an account: whoever went on without it would
 * talk over the owner.
 */
export function insistOnJournals(instanceId: string): void {
  for (const read of readers) read(instanceId)
}

interface File<V> {
  path: string
  entries: Map<string, V>
  /** The keys of what has yet to be written. */
  waiting: Set<string>
  /** Open for writing. */
  descriptor?: number
  /** False as long as something else holds the file: nobody may replace it then. */
  isRead: boolean
  /** How much more it may grow before it is replaced by its latest entries. */
  room: number
  /** Set while it lacks something. */
  retry?: Timer
  /** Writes what has changed from time to time; without it everything is written at once. */
  rounds?: NodeJS.Timeout
}

interface Options<V> {
  /** Where it gives a map that forgets, the file forgets as well. */
  newMap?(): Map<string, V>
  /** All accounts have the same map. */
  isShared?: boolean
  /** The changes of so long are written together, and a crash may cost them. */
  patienceMs?: number
}

/** `valueFrom` makes a value of what a file holds, and nothing of what is none. */
export function journal<V>(
  name: string,
  valueFrom: (stored: unknown) => V | undefined,
  { newMap = () => new Map(), isShared = false, patienceMs = 0 }: Options<V> = {},
): Journal<V> {
  const files = new Map<string, File<V>>()

  function fileOf(instanceId: string): File<V> {
    const key = isShared ? EVERY_ACCOUNT : instanceId
    const known = files.get(key)
    if (known) return known
    const path = join(isShared ? applicationFolderPath() : getChatsFolder(instanceId), name)
    const file: File<V> = { path, entries: newMap(), waiting: new Set(), isRead: false, room: 0 }
    if (patienceMs > 0) file.rounds = setInterval(() => write(file), patienceMs).unref()
    files.set(key, file)
    attempt(file, () => insist(() => read(file)))
    return file
  }

  /** What has changed before the file could be read stands against what it says. */
  function read(file: File<V>): void {
    const text = contentOf(file.path)
    const later = [...file.entries]
    for (const [key, stored] of linesIn(text)) {
      const value = valueFrom(stored)
      if (value === undefined) file.entries.delete(key)
      else file.entries.set(key, value)
    }
    for (const [key, value] of later) file.entries.set(key, value)
    file.room = roomFor(text)
    file.isRead = true
  }

  function write(file: File<V>): void {
    if (file.waiting.size === 0) return
    const keys = [...file.waiting]
    file.waiting.clear()
    attempt(file, () => {
      const lines = keys.map(key => lineOf(key, file.entries.get(key))).join('')
      file.descriptor ??= openToAppend(file.path)
      // A disk that is almost full takes a part, and refuses only the rest.
      appendFileSync(file.descriptor, lines)
      file.room -= lines.length
      if (file.isRead && file.room < 0) replace(file)
    })
  }

  /** Has the file hold everything, what was there before it could be reached as well. */
  function complete(file: File<V>): void {
    if (!file.isRead) read(file)
    replace(file)
  }

  const close = (instanceId: string): void => {
    const file = files.get(instanceId)
    if (!file) return
    write(file)
    if (file.retry) attempt(file, () => complete(file))
    file.retry?.cancel()
    clearInterval(file.rounds)
    release(file)
    files.delete(instanceId)
  }
  closers.push(close)
  readers.push(instanceId => {
    const file = fileOf(instanceId)
    if (!file.isRead) read(file)
  })

  /** Writes an entry as it is then, or that it is gone, together with what else happens in this moment. */
  function note(file: File<V>, key: string): void {
    if (file.waiting.size === 0 && !file.rounds) setImmediate(() => write(file))
    file.waiting.add(key)
  }

  return {
    entries: instanceId => fileOf(instanceId).entries,
    set(instanceId, key, value) {
      const file = fileOf(instanceId)
      file.entries.set(key, value)
      note(file, key)
    },
    delete(instanceId, key) {
      const file = fileOf(instanceId)
      const isGone = file.entries.delete(key)
      if (isGone) note(file, key)
      return isGone
    },
  }

  /** Does something with a file. When it fails, the whole file is seen to a little later, and again until it is. */
  function attempt(file: File<V>, work: () => void): void {
    try {
      work()
    } catch (error) {
      // The account has gone.
      if (file.retry || !isOutOfReach(error)) return
      console.error(`❌ ${file.path} não foi alcançado:`, (error as Error).message)
      retryLater(file)
    }
  }

  function retryLater(file: File<V>): void {
    file.retry = after(RETRY_MS, () => {
      try {
        complete(file)
        file.retry = undefined
      } catch {
        retryLater(file)
      }
    })
  }
}

const RETRY_MS = 10_000

function replace<V>(file: File<V>): void {
  release(file)
  const lines = Array.from(file.entries, ([key, value]) => lineOf(key, value)).join('')
  makeFolderFor(file.path)
  replaceFile(file.path, lines)
  file.room = roomFor(lines)
}

function release(file: File<unknown>): void {
  if (file.descriptor !== undefined) closeSync(file.descriptor)
  file.descriptor = undefined
}

const LEAST_ROOM = 1024 * 1024

const roomFor = (text: string): number => Math.max(text.length, LEAST_ROOM)

/** It begins with the break: what a crash has cut off spoils no other line. */
const lineOf = (key: string, value: unknown): string => `\n${JSON.stringify([key, value])}`

function* linesIn(text: string): Generator<[key: string, stored: unknown]> {
  for (const line of text.split('\n')) {
    try {
      const [key, stored] = JSON.parse(line)
      yield [String(key), stored]
    } catch {}
  }
}

/** Nothing where there is no file, nor a folder that could hold it. */
function contentOf(path: string): string {
  try {
    return readFileSync(path, 'utf8')
  } catch (error) {
    if (isOutOfReach(error)) throw error
    return ''
  }
}

function openToAppend(path: string): number {
  makeFolderFor(path)
  return openSync(path, 'a', 0o600)
}

/** The account's own folder is not made anew: it may have been deleted. */
function makeFolderFor(path: string): void {
  try {
    mkdirSync(dirname(path), { mode: 0o700 })
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EEXIST') throw error
  }
}
