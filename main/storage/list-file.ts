import { accessSync, constants, statSync } from 'node:fs'
import { after, inBackground } from '../timing.ts'
import { replaceFile } from './files.ts'
import { keepUnreadable, readJson } from './json.ts'

/** Lists and their items are never changed in place: an item is the same object until somebody touches it. */
interface ListFile<T> {
  /** Empty without a file. Raises when the file cannot be reached: nobody may replace it then. */
  read(instanceId: string): readonly T[]
  /** Whether the disk has it. What it does not take has not happened. No work when the disk has it already. */
  write(instanceId: string, list: readonly T[], manner?: Writing): boolean
}

export interface Writing {
  /** It has happened already, as a customer's grade has: it holds, and reaches the disk with the next writing. */
  holds?: boolean
  /** The same for what changes with every message: the larger the file, the later it is written. A crash loses what waits. */
  soon?: boolean
}

/** 20 MB, the customers of half a year, hold everybody up for a quarter of a second: once in 100 seconds. */
const BYTES_PER_MS = 200

const savers: ((instanceId: string) => void)[] = []

/** Writes what still waits of an account's lists. */
export function saveLists(instanceId: string): void {
  for (const save of savers) save(instanceId)
}

interface Known<T> {
  list: readonly T[]
  /** The state of the file that the list belongs to. */
  version: string | undefined
  isSaved: boolean
}

/**
 * The list that one of an account's files holds. It is read again only when somebody else has changed the file.
 * `itemFrom` makes an item of what the file holds, and nothing of what is none.
 */
export function listFile<T>(
  pathOf: (instanceId: string) => string,
  itemFrom: (item: unknown) => T | undefined,
): ListFile<T> {
  const files = new Map<string, Known<T>>()
  const waiting = new Set<string>()

  function look(path: string): Known<T> {
    const known = files.get(path)
    const version = versionOf(path)
    if (known && known.version === version) return known
    const fresh = { list: version ? itemsIn(path, itemFrom) : [], version, isSaved: true }
    files.set(path, fresh)
    return fresh
  }

  const save = (path: string): void =>
    inBackground(`Gravação de ${path}`, () => files.get(path)?.isSaved === false && write(path, look(path).list))

  function saveLater(path: string): void {
    if (waiting.has(path)) return
    waiting.add(path)
    const size = statSync(path, { throwIfNoEntry: false })?.size ?? 0
    after(size / BYTES_PER_MS, () => {
      waiting.delete(path)
      save(path)
    })
  }

  function write(path: string, list: readonly T[], { holds, soon }: Writing = {}): boolean {
    try {
      const { version, ...known } = look(path)
      if (known.isSaved && known.list === list) return true
      if (holds || soon) files.set(path, { list, version, isSaved: false })
      if (soon) {
        saveLater(path)
        return true
      }
      // A rename would replace even a file that must not be written to.
      if (version) accessSync(path, constants.W_OK)
      replaceFile(path, JSON.stringify(list, null, 2))
      files.set(path, { list, version: versionOf(path), isSaved: true })
      return true
    } catch (error) {
      console.error(`❌ A lista não pôde ser gravada: ${path}:`, (error as Error).message)
      return false
    }
  }

  savers.push(instanceId => save(pathOf(instanceId)))
  return {
    read: instanceId => look(pathOf(instanceId)).list,
    write: (instanceId, list, manner) => write(pathOf(instanceId), list, manner),
  }
}

/** Changes with every replacement and edit; nothing without a file. */
function versionOf(path: string): string | undefined {
  const stats = statSync(path, { bigint: true, throwIfNoEntry: false })
  return stats && `${stats.ino} ${stats.mtimeNs} ${stats.size}`
}

/** Whatever is lost by reading is copied aside, since the next writing replaces it. */
function itemsIn<T>(path: string, itemFrom: (item: unknown) => T | undefined): T[] {
  const content = contentOf(path)
  const found = Array.isArray(content) ? content : []
  const items = found.map(itemFrom).filter(item => item !== undefined)
  if (content !== found || items.length < found.length) keepUnreadable(path)
  return items
}

/** Nothing where the file holds no JSON. */
function contentOf(path: string): unknown {
  try {
    return readJson(path)
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code) throw error
    return undefined
  }
}
