import { existsSync, mkdirSync } from 'node:fs'
import { dirname } from 'node:path'
import { defaultSettings, newSettings } from '../../shared/defaults.ts'
import { isPageOpen, showMessageBox } from '../shell/index.ts'
import { settings } from '../state.ts'
import {
  getAgendamentoFilePath,
  getFollowUpFilePath,
  getSettingsFilePath,
  keepCopy,
  readJson,
  writeJson,
} from '../storage/index.ts'
import { inBackground } from '../timing.ts'
import { convertOldListFormat, isSettingsOutdated, mergeSettings, rebuildSettings } from './upgrade.ts'

/** Makes an instance ready for use: its files exist, and its settings are read, up to date and in memory. */
export function loadSettings(instanceId: string): void {
  const path = getSettingsFilePath(instanceId)
  if (!settings.has(instanceId)) settings.set(instanceId, newSettings())
  createMissing(path, defaultSettings, 2)
  createMissing(getAgendamentoFilePath(instanceId), {})
  createMissing(getFollowUpFilePath(instanceId), [])
  try {
    upgradeFile(path, instanceId)
  } catch (error) {
    console.error('❌ Erro ao carregar as configurações:', error)
  }
}

function createMissing(path: string, content: unknown, indent?: number): void {
  if (existsSync(path)) return
  console.warn(`⚠️ Arquivo não encontrado, criando um novo: ${path}`)
  mkdirSync(dirname(path), { recursive: true, mode: 0o700 })
  writeJson(path, content, indent)
  console.log(`✅ Arquivo criado com o conteúdo padrão: ${path}`)
}

function upgradeFile(path: string, instanceId: string): void {
  const stored = convertOldListFormat(readJson(path))
  const isOutdated = isSettingsOutdated(stored, defaultSettings)
  if (isOutdated) announce(upgradeBegins)
  const record = isOutdated ? rebuildSettings(stored, instanceId) : mergeSettings(stored as object, defaultSettings)
  // In memory first: when the disk is full, the instance still works with its owner's settings.
  settings.set(instanceId, record)
  if (isOutdated) keepCopy(path)
  writeJson(path, record, 2)
  if (isOutdated) announce(upgradeDone)
}

const upgradeBegins = {
  title: 'Atualização das configurações',
  message: 'As configurações estão sendo atualizadas.',
  detail:
    'O Pexaro está colocando as configurações em dia com esta versão.\n\n' +
    'Suas chaves e os seus ajustes são preservados.',
}

const upgradeDone = {
  title: 'Atualização concluída',
  message: 'As configurações foram atualizadas com sucesso.',
  detail: 'Elas estão em dia com esta versão, e os seus ajustes foram preservados.',
}

/** Tells the log and, while a window is open, the owner, who may read it whenever he likes. */
function announce(news: { title: string; message: string; detail: string }): void {
  console.log(`🔄 ${news.message}`)
  if (isPageOpen()) inBackground(news.title, () => showMessageBox({ type: 'info', ...news, buttons: ['OK'] }))
}
