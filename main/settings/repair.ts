import { isDeepStrictEqual } from 'node:util'
import * as v from 'valibot'
import { type InstanceSettings, settingsRecord } from '../../shared/settings.ts'

/**
 * The same record, but nothing in it is missing or of another kind than the application expects: a file that was edited
 * by hand or came with a backup may hold anything, and one such value would keep every customer from an answer.
 */
export function repairSettings(record: object): InstanceSettings {
  const repaired = v.parse(settingsRecord, record)
  for (const [key, value] of Object.entries(record)) {
    if (isDeepStrictEqual(repaired[key as keyof InstanceSettings], value)) continue
    console.warn(`⚠️ Configuração incompleta ou inválida, corrigida: ${key}`)
  }
  return repaired
}
