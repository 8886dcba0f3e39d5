import { existsSync, mkdirSync, readdirSync } from 'node:fs'
import { channels } from '../../shared/channels.ts'
import { mergeEdits } from '../../shared/merge.ts'
import type { InstanceSettings } from '../../shared/settings.ts'
import { onCall, onMessage, type Page } from '../shell/index.ts'
import { settings } from '../state.ts'
import { getArquivosDir } from '../storage/index.ts'
import { saveSettings } from './save.ts'

export function settingsChannels(): void {
  onMessage(channels.SAVE_SETTINGS, (page, { newSettings, instanceId }) => {
    page.send(channels.SAVE_SETTINGS_REPLY, { success: saveEdits(page, instanceId, newSettings) })
  })
  onCall('get-files-folder', (_page, instanceId) => getArquivosDir(instanceId))
  onMessage(channels.GET_ARQUIVOS, (page, instanceId) => page.send(channels.GET_ARQUIVOS, listFiles(instanceId)))
  onMessage(channels.LOAD_SETTINGS, sendSettings)
}

/** What each page last got or saved of each instance's settings. */
const copies = new WeakMap<Page, Map<string, InstanceSettings>>()

function rememberCopy(page: Page, instanceId: string, record: InstanceSettings): void {
  const known = copies.get(page) ?? new Map<string, InstanceSettings>()
  copies.set(page, known.set(instanceId, structuredClone(record)))
}

/** Gives a page the settings that an instance has in memory, or none. */
export function sendSettings(page: Page, instanceId: string): void {
  const record = settings.get(instanceId)
  if (record) rememberCopy(page, instanceId, record)
  page.send(channels.LOAD_SETTINGS_REPLY, record ?? null, instanceId)
}

function saveEdits(page: Page, instanceId: string | null, edited: InstanceSettings | null): boolean {
  try {
    if (instanceId === null || !edited) throw new Error('O pedido não traz uma instância com suas configurações.')
    const merged = mergeEdits(copies.get(page)?.get(instanceId), settings.get(instanceId), edited)
    rememberCopy(page, instanceId, edited)
    saveSettings(instanceId, merged)
    return true
  } catch (error) {
    console.error('❌ Erro ao salvar as configurações:', error)
    return false
  }
}

function listFiles(instanceId: string): string[] {
  try {
    const folder = getArquivosDir(instanceId)
    if (!existsSync(folder)) {
      console.log(`📁 A pasta não existe e está sendo criada: ${folder}`)
      mkdirSync(folder, { recursive: true, mode: 0o700 })
    }
    return readdirSync(folder)
  } catch (error) {
    console.error(`❌ Erro ao ler a pasta de arquivos da instância ${instanceId}:`, error)
    return []
  }
}
