import type { InstanceSettings } from './settings.ts'

/** Whether two values say the same in JSON. */
export const isSameJson = (one: unknown, other: unknown): boolean =>
  one === other || JSON.stringify(one) === JSON.stringify(other)

/** Whether two records hold the same under every key, in whatever order. */
export const isSameRecord = <T extends object>(one: T, other: T): boolean =>
  one === other || (Object.keys({ ...one, ...other }) as (keyof T)[]).every(key => isSameJson(one[key], other[key]))

/** Puts edits on top of the current record. A value that is still the one that they started from was not edited. */
export function mergeEdits(
  base: InstanceSettings,
  current: InstanceSettings,
  edited: InstanceSettings,
): InstanceSettings {
  const keys = Object.keys({ ...edited, ...current }) as (keyof InstanceSettings)[]
  const values = keys.map(key => [key, isSameJson(edited[key], base[key]) ? current[key] : edited[key]])
  const merged: InstanceSettings = Object.fromEntries(values.filter(([, value]) => value !== undefined))
  if (merged.BLACKLIST_DISPARO_INTELIGENTE) {
    merged.BLACKLIST_DISPARO_INTELIGENTE = mergeNumbers(blacklist(base), blacklist(current), blacklist(edited))
  }
  return merged
}

/** Another account's settings in the place of an account's own. The opt-outs of both stay. */
export function copyOver(own: InstanceSettings, source: InstanceSettings): InstanceSettings {
  const optOuts = new Set([...blacklist(own), ...blacklist(source)])
  return { ...source, BLACKLIST_DISPARO_INTELIGENTE: [...optOuts] }
}

const blacklist = (record: InstanceSettings): string[] => record.BLACKLIST_DISPARO_INTELIGENTE ?? []

/** Numbers that came or went meanwhile do so in the edited list too. */
export function mergeNumbers(base: string[], current: string[], edited: string[]): string[] {
  const before = new Set(base)
  const now = new Set(current)
  const added = current.filter(number => !before.has(number) && !edited.includes(number))
  return [...edited.filter(number => now.has(number) || !before.has(number)), ...added]
}
