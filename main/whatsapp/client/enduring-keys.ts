import type { SignalDataSet, SignalKeyStore } from 'baileys'

/** Keeps in memory the keys that a full disk does not take: without them nobody could read what customers write. */
export function enduringKeys(store: SignalKeyStore): SignalKeyStore {
  const unwritten = new Map<string, unknown>()
  return {
    ...store,

    async get(kind, ids) {
      const keys: Record<string, unknown> = { ...(await store.get(kind, ids)) }
      for (const id of ids) if (unwritten.has(nameOf(kind, id))) keys[id] = unwritten.get(nameOf(kind, id))
      return keys as never
    },

    async set(data) {
      const keys = entriesOf(data)
      try {
        await store.set(data)
        for (const [name] of keys) unwritten.delete(name)
      } catch (error) {
        for (const [name, value] of keys) unwritten.set(name, value)
        console.error('❌ Chaves do WhatsApp não gravadas:', (error as Error).message)
      }
    },
  }
}

export const nameOf = (kind: string, id: string) => `${kind}-${id}`

export const entriesOf = (data: SignalDataSet): [name: string, value: unknown][] =>
  Object.entries(data).flatMap(([kind, keys]) =>
    Object.entries(keys).map(([id, value]): [string, unknown] => [nameOf(kind, id), value]),
  )
