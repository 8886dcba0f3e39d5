import { existsSync } from 'node:fs'
import { channels, type MessageArguments } from '../../shared/channels.ts'
import { shopLanguage } from '../../shared/languages.ts'
import { mergeEdits } from '../../shared/merge.ts'
import type { InstanceSettings } from '../../shared/settings.ts'
import { onMessage, type Page, sendIPCToFrontend } from '../shell/index.ts'
import { settings } from '../state.ts'
import { getSettingsFilePath } from '../storage/index.ts'
import { inBackground } from '../timing.ts'
import { hasBeenRead, translatedDefaults } from './language.ts'
import { loadSettings } from './load.ts'
import { repairSettings } from './repair.ts'
import { saveSettings } from './save.ts'

export function settingsChannels(): void {
  onMessage(channels.SAVE_SETTINGS, (page, edit) => {
    page.send(channels.SAVE_SETTINGS_REPLY, { success: saveEdit(edit) })
  })
  onMessage(channels.LOAD_SETTINGS, sendSettings)
  onMessage(channels.COPY_SETTINGS, (page, sourceId) => {
    page.send(channels.COPY_SETTINGS_REPLY, findSettings(sourceId) ?? null, sourceId)
  })
}

/** Gives a page the settings that an account has in memory, or none. */
export function sendSettings(page: Page, instanceId: string): void {
  page.send(channels.LOAD_SETTINGS_REPLY, settings.get(instanceId) ?? null, instanceId)
}

/** Every page shows what was changed elsewhere; what its owner edits there stays on top. */
function showSettings(instanceId: string): void {
  sendIPCToFrontend(channels.LOAD_SETTINGS_REPLY, settings.get(instanceId)!, instanceId)
}

/** Changes settings that the owner does not set in the window. */
export function changeSettings(
  instanceId: string,
  change: (settings: InstanceSettings) => Partial<InstanceSettings>,
  indent?: number,
): void {
  const record = settings.get(instanceId)!
  saveSettings(instanceId, { ...record, ...change(record) }, indent)
  showSettings(instanceId)
}

type Edit = MessageArguments<typeof channels.SAVE_SETTINGS>[0]

/** Saves what the owner has edited since his page got the settings. What has changed meanwhile stays. */
function saveEdit({ instanceId, newSettings, base }: Edit): boolean {
  try {
    if (instanceId === null || !newSettings) throw new Error('O pedido não traz uma instância com suas configurações.')
    const former = findSettings(instanceId)
    const merged = base && former ? mergeEdits(base, former, newSettings) : newSettings
    saveSettings(instanceId, repairSettings(merged, former))
    showSettings(instanceId)
    if (former) inBackground('Textos não traduzidos', () => followLanguage(instanceId, former))
    return true
  } catch (error) {
    console.error('❌ Erro ao salvar as configurações:', error)
    return false
  }
}

/** Translates what the owner has left as it was: the first account is there before he can choose its language. */
function followLanguage(instanceId: string, former: InstanceSettings): void {
  const { LANG } = settings.get(instanceId)!
  if (shopLanguage(LANG) === shopLanguage(former.LANG) || hasBeenRead(instanceId, former)) return
  changeSettings(instanceId, record => translatedDefaults(record, former.LANG))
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
