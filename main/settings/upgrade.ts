import { newSettings } from '../../shared/defaults.ts'
import { type InstanceSettings, settingKinds } from '../../shared/settings.ts'
import { repairSettings } from './repair.ts'

type JsonRecord = Record<string, unknown>

export const isRecord = (value: unknown): value is JsonRecord =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** Number lists were once one plain list of numbers; now they have names, and one of them is selected. */
const listKeys = [
  ['SOMENTE_RESPONDER', 'LISTA_SELECIONADA_RESPONDER'],
  ['NAO_RESPONDER', 'LISTA_SELECIONADA_EXCLUIR'],
] as const

export function convertOldListFormat<T>(stored: T): T {
  if (!isRecord(stored)) return stored
  const record: JsonRecord = stored
  for (const [listKey, selectedKey] of listKeys) {
    const numeros = record[listKey]
    if (!Array.isArray(numeros) || typeof numeros[0] !== 'string') continue
    console.log(`🔄 Convertendo ${listKey} do formato antigo para o novo`)
    record[listKey] = [{ nome: 'lista 1', numeros }]
    record[selectedKey] = 'lista 1'
  }
  return stored
}

const criticalKeys = [
  'AI_SELECTED',
  'DIAS_ATIVOS',
  'HORARIOS',
  'SOMENTE_RESPONDER',
  'NAO_RESPONDER',
  'LISTA_DE_ARQUIVOS_COMPLETA',
]

/** Whether a stored record lags so far behind the defaults that it is built anew instead of being completed. */
export function isSettingsOutdated(stored: unknown, defaults: object): boolean {
  const isMissing = (key: string) => !isRecord(stored) || !Object.hasOwn(stored, key)
  const keys = Object.keys(defaults)
  const missing = keys.filter(isMissing).length
  if (missing * 100 > keys.length * 5) {
    const share = ((missing / keys.length) * 100).toFixed(1)
    console.warn(`⚠️ Configurações desatualizadas (chaves que faltam: ${missing}, ${share}%)`)
    return true
  }
  const missingCritical = criticalKeys.find(isMissing)
  if (missingCritical) console.warn(`⚠️ Falta uma chave essencial nas configurações: ${missingCritical}`)
  return missingCritical !== undefined
}

/** Adds what a record lacks of the defaults, at every depth; lists and values of any kind stay as they are. */
export function mergeSettings<T extends object>(stored: object, defaults: T): T {
  const record = stored as JsonRecord
  for (const [key, value] of Object.entries(defaults)) {
    if (!Object.hasOwn(record, key)) {
      console.log(`➕ Chave não encontrada, usando o valor padrão: ${key}...`)
      record[key] = structuredClone(value)
    } else if (isRecord(value) && isRecord(record[key])) {
      mergeSettings(record[key], value)
    }
  }
  return record as T
}

/** What stands in for the settings that a stored record lacks, in the language of its account. */
export const defaultsFor = (stored: unknown): InstanceSettings =>
  newSettings((stored as Partial<InstanceSettings> | null)?.LANG)

/** A current record with everything in it that the owner ever set; keys that no longer mean anything are gone. */
export function rebuildSettings(stored: unknown, instanceId: string): InstanceSettings {
  const known = isRecord(stored) ? Object.entries(stored).filter(([key]) => Object.hasOwn(settingKinds, key)) : []
  const rebuilt = repairSettings({ ...defaultsFor(stored), ...Object.fromEntries(known) })
  return { ...rebuilt, instanceId: rebuilt.instanceId ?? instanceId }
}
