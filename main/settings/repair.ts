import * as v from 'valibot'
import { type InstanceSettings, settingKinds } from '../../shared/settings.ts'

// An import would look at every export, and so load what the start has no time for.
const { isDeepStrictEqual } = process.getBuiltinModule('node:util')

/**
 * Replaces what is null or of another kind than the application expects: a file that was edited by hand or came with a
 * backup may hold anything, and one such value would keep every customer from an answer. Values that stand in a record
 * `repaired` before are not looked at again.
 */
export function repairSettings(record: object, repaired: Partial<InstanceSettings> = {}): InstanceSettings {
  const entries = Object.entries(record) as [keyof InstanceSettings, unknown][]
  const usable = entries.map(([key, value]) => [key, value === repaired[key] ? value : usableFor(key, value)])
  return Object.fromEntries(usable.filter(([, value]) => value !== undefined))
}

function usableFor(key: keyof InstanceSettings, value: unknown): unknown {
  if (!Object.hasOwn(settingKinds, key)) return value
  const usable = v.parse(settingKinds[key], value)
  if (isDeepStrictEqual(usable, value)) return value
  console.warn(`⚠️ Configuração incompleta ou inválida, corrigida: ${key}`)
  return usable
}
