import { statSync } from 'node:fs'
import { ofEachAccount } from './accounts.ts'
import { replaceFile } from './files.ts'
import { Follower } from './follower.ts'
import { contentOf, keepUnreadable } from './json.ts'

/** Lists and their items are never changed in place: an item is the same object until somebody touches it. */
interface ListFile<T> {
  /** Empty without a file. Raises while the file cannot be reached: nobody may replace it then. */
  read(instanceId: string): readonly T[]
  /** Whether the disk has it now. What it does not take has not happened. */
  write(instanceId: string, list: readonly T[], manner?: Writing): boolean
}

export interface Writing {
  /** The change has happened already, as a customer's grade has: it counts at once, and the file follows it. */
  soon?: boolean
}

/** The list that one of an account's files holds. `itemFrom` gives nothing for what is no item. */
export function listFile<T>(
  pathOf: (instanceId: string) => string,
  itemFrom: (item: unknown) => T | undefined,
): ListFile<T> {
  const listOf = ofEachAccount(instanceId => new KeptList(pathOf(instanceId), itemFrom))
  return {
    read: instanceId => listOf(instanceId).read(),
    write: (instanceId, list, manner) => listOf(instanceId).write(list, manner),
  }
}

class KeptList<T> {
  readonly #path: string
  readonly #itemFrom: (item: unknown) => T | undefined
  readonly #file: Follower
  #items: readonly T[] = []
  /** The state of the file that the items belong to. */
  #version?: string

  constructor(path: string, itemFrom: (item: unknown) => T | undefined) {
    this.#path = path
    this.#itemFrom = itemFrom
    this.#file = new Follower(path, () => {
      replaceFile(path, JSON.stringify(this.#items, null, 2))
      this.#version = versionOf(path)
    })
  }

  /** The file is read again only when somebody else has changed it. */
  read(): readonly T[] {
    const version = versionOf(this.#path)
    if (!this.#file.isBehind && version !== this.#version) {
      this.#items = itemsIn(this.#path, this.#itemFrom)
      this.#version = version
    }
    return this.#items
  }

  write(items: readonly T[], { soon }: Writing = {}): boolean {
    const before = this.read()
    this.#items = items
    if (soon) this.#file.changed()
    else if (!this.#file.write()) {
      this.#items = before
      return false
    }
    return !this.#file.isBehind
  }

  close(): void {
    this.#file.close()
  }
}

/** Changes with every replacement and edit; nothing without a file. */
function versionOf(path: string): string | undefined {
  const stats = statSync(path, { bigint: true, throwIfNoEntry: false })
  return stats && `${stats.ino} ${stats.mtimeNs} ${stats.size}`
}

/** What is lost by reading is copied aside, since the next writing replaces it. */
function itemsIn<T>(path: string, itemFrom: (item: unknown) => T | undefined): T[] {
  const stored = contentOf(path) ?? []
  const found = Array.isArray(stored) ? stored : []
  const items = found.map(itemFrom).filter(item => item !== undefined)
  if (found !== stored || items.length < found.length) keepUnreadable(path)
  return items
}
