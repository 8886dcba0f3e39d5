import { existsSync } from 'node:fs'
import { newSettings } from '../../shared/defaults.ts'
import { FIRST_INSTANCE } from '../../shared/instances.ts'
import { isSameRecord } from '../../shared/merge.ts'
import type { InstanceSettings } from '../../shared/settings.ts'
import { told } from '../../shared/told.ts'
import { isPageOpen, showMessageBox } from '../shell/index.ts'
import { settings } from '../state.ts'
import {
  getAgendamentoFilePath,
  getAuthDir,
  getFollowUpFilePath,
  getSettingsFilePath,
  isOutOfReach,
  keepCopy,
  makeFolder,
  readJson,
  writeJson,
} from '../storage/index.ts'
import { inBackground } from '../timing.ts'
import { repairSettings } from './repair.ts'
import {
  convertOldListFormat,
  defaultsFor,
  isRecord,
  isSettingsOutdated,
  mergeSettings,
  rebuildSettings,
} from './upgrade.ts'

/** Makes an account ready for use: its files exist, and its settings are read, up to date and in memory. */
export function loadSettings(instanceId: string): void {
  const path = getSettingsFilePath(instanceId)
  // The window speaks the language of the account on display, which its owner has to understand.
  const fresh = newSettings(settings.get(FIRST_INSTANCE)?.LANG)
  makeFolder(getAuthDir(instanceId))
  createMissing(path, fresh, 2)
  try {
    upgradeFile(path, instanceId)
  } catch (error) {
    console.error('❌ Erro ao carregar as configurações:', error)
    // Settings that something else holds are there, and the defaults must not take their place.
    if (!settings.has(instanceId) && !isOutOfReach(error)) settings.set(instanceId, fresh)
  }
  createMissing(getAgendamentoFilePath(instanceId), {})
  createMissing(getFollowUpFilePath(instanceId), [])
}

/** An account's settings, also where nobody has opened it since the application started. */
export function findSettings(instanceId: string): InstanceSettings | undefined {
  try {
    if (!settings.has(instanceId) && existsSync(getSettingsFilePath(instanceId))) loadSettings(instanceId)
  } catch (error) {
    console.error(`❌ Erro ao carregar as configurações da instância ${instanceId}:`, error)
  }
  return settings.get(instanceId)
}

/** An account's settings as its file holds them. */
export function storedSettings(instanceId: string): InstanceSettings {
  const stored = readJson(getSettingsFilePath(instanceId))
  if (!isRecord(stored)) throw new Error('O arquivo de configurações não contém um registro')
  return repairSettings(stored)
}

function createMissing(path: string, content: unknown, indent?: number): void {
  if (existsSync(path)) return
  console.warn(`⚠️ Arquivo não encontrado, criando um novo: ${path}`)
  writeJson(path, content, indent)
  console.log(`✅ Arquivo criado com o conteúdo padrão: ${path}`)
}

function upgradeFile(path: string, instanceId: string): void {
  const stored = convertOldListFormat(readJson(path))
  const defaults = defaultsFor(stored)
  const isOutdated = isSettingsOutdated(stored, defaults)
  if (isOutdated) announce(upgradeBegins)
  const current = isOutdated ? rebuildSettings(stored, instanceId) : mergeSettings(stored as object, defaults)
  const record = repairSettings(current)
  // The record counts before it is written: when the disk is full, the account still works with its owner's settings.
  settings.set(instanceId, record)
  if (isOutdated || !isSameRecord(record, current)) keepCopy(path)
  writeJson(path, record, 2)
  if (isOutdated) announce(upgradeDone)
}

const upgradeBegins = { title: told.updating, message: told.updatingNow, detail: told.keepsAll }
const upgradeDone = { title: told.updated, message: told.updatedWell, detail: told.keptAll }

/** Tells the log and, while a window is open, the owner, who may read it whenever he likes. */
function announce(news: { title: string; message: string; detail: string }): void {
  console.log(`🔄 ${news.message}`)
  if (isPageOpen()) inBackground(news.title, () => showMessageBox({ type: 'info', ...news, buttons: ['OK'] }))
}
