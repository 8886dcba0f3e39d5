import { join } from 'node:path'
import type * as v from 'valibot'
import { KeptMap, type MapOptions } from './kept-map.ts'
import { applicationFolderPath, getChatsFolder } from './paths.ts'

const openers: ((instanceId: string) => unknown)[] = []
const closers: ((instanceId: string) => void)[] = []

/** Makes what gives each account something of its own: opened when it is first asked for, and closed by `closeMaps`. */
export function ofEachAccount<T extends { close(): void }>(open: (instanceId: string) => T): (instanceId: string) => T {
  const opened = new Map<string, T>()
  closers.push(instanceId => {
    opened.get(instanceId)?.close()
    opened.delete(instanceId)
  })
  return instanceId => {
    const known = opened.get(instanceId) ?? open(instanceId)
    opened.set(instanceId, known)
    return known
  }
}

/** Makes what gives each account its own map of this name. */
export function accountMaps<V>(
  name: string,
  form: v.GenericSchema<V>,
  options?: MapOptions,
): (instanceId: string) => KeptMap<V> {
  const mapOf = ofEachAccount(instanceId => new KeptMap(join(getChatsFolder(instanceId), name), form, options))
  openers.push(mapOf)
  return mapOf
}

/** Makes what gives the one map of this name that all accounts share. */
export function sharedMap<V>(name: string, form: v.GenericSchema<V>, options?: MapOptions): () => KeptMap<V> {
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

/** Writes what still waits, and forgets what an account keeps: it is read anew from what its folder holds then. */
export function closeMaps(instanceId: string): void {
  for (const close of closers) close(instanceId)
}
