import { existsSync } from 'node:fs'
import { channels } from '../../shared/channels.ts'
import { shopLanguage } from '../../shared/languages.ts'
import { isSameRecord, mergeEdits } from '../../shared/merge.ts'
import type { InstanceSettings } from '../../shared/settings.ts'
import { onMessage, onPageOpened, openPages, type Page, PageCopies } from '../shell/index.ts'
import { settings } from '../state.ts'
import { getSettingsFilePath } from '../storage/index.ts'
import { inBackground } from '../timing.ts'
import { hasBeenRead, translatedDefaults } from './language.ts'
import { loadSettings, readAgain } from './load.ts'
import { repairSettings } from './repair.ts'
import { saveSettings } from './save.ts'

export function settingsChannels(): void {
  onMessage(channels.SAVE_SETTINGS, (page, { newSettings, instanceId }) => {
    page.send(channels.SAVE_SETTINGS_REPLY, { success: saveEdits(page, instanceId, newSettings) })
  })
  onMessage(channels.LOAD_SETTINGS, sendSettings)
  // It may come back after a while, in which it has missed what others have changed.
  onPageOpened(page => {
    for (const instanceId of copies.accountsOf(page)) sendSettings(page, instanceId)
  })
  onMessage(channels.COPY_SETTINGS, (page, sourceId) => {
    page.send(channels.COPY_SETTINGS_REPLY, findSettings(sourceId), sourceId)
  })
}

const copies = new PageCopies<InstanceSettings>()

/** Gives a page the settings that an account has in memory, or none. */
export function sendSettings(page: Page, instanceId: string): void {
  const record = settings.get(instanceId)
  page.send(channels.LOAD_SETTINGS_REPLY, record ?? null, instanceId)
  if (record) copies.sent(page, instanceId, record)
}

/** Has an account go by its own settings. Raises as long as something else holds their file. */
export function insistOnSettings(instanceId: string): void {
  if (readAgain(instanceId)) tellPages(instanceId)
}

/** Changes settings that the owner does not set in the window; pages that show them get them beside his edits. */
export function changeSettings(
  instanceId: string,
  change: (settings: InstanceSettings) => Partial<InstanceSettings>,
  indent?: number,
): void {
  insistOnSettings(instanceId)
  const record = settings.get(instanceId)!
  saveSettings(instanceId, { ...record, ...change(record) }, indent)
  tellPages(instanceId)
}

/** Every window shows what the others have changed; what its owner edits there stays on top. */
function tellPages(instanceId: string, author?: Page): void {
  const pages = openPages().filter(page => page !== author && copies.accountsOf(page).includes(instanceId))
  for (const page of pages) sendSettings(page, instanceId)
}

function saveEdits(page: Page, instanceId: string | null, edited: InstanceSettings | null): boolean {
  try {
    if (instanceId === null || !edited) throw new Error('O pedido não traz uma instância com suas configurações.')
    insistOnSettings(instanceId)
    const former = settings.get(instanceId)
    const copy = copies.get(page, instanceId)
    copies.set(page, instanceId, edited)
    saveSettings(instanceId, repairSettings(mergeEdits(copy, former, edited), former))
    // Where something else has changed as well, what the page shows is not all that was saved.
    tellPages(instanceId, copy && former && isSameRecord(copy, former) ? page : undefined)
    if (former) inBackground('Textos não traduzidos', () => followLanguage(instanceId, former))
    return true
  } catch (error) {
    console.error('❌ Erro ao salvar as configurações:', error)
    return false
  }
}

/** The first account is there before its owner can choose its language: its own words change with that. */
function followLanguage(instanceId: string, former: InstanceSettings): void {
  const { LANG } = settings.get(instanceId)!
  if (shopLanguage(LANG) === shopLanguage(former.LANG) || hasBeenRead(instanceId, former)) return
  changeSettings(instanceId, record => translatedDefaults(record, former.LANG))
}

/** Also those of an account that was not opened since the application started. */
export function findSettings(instanceId: string): InstanceSettings | null {
  try {
    if (!settings.has(instanceId) && existsSync(getSettingsFilePath(instanceId))) loadSettings(instanceId)
  } catch (error) {
    console.error(`❌ Erro ao carregar as configurações da instância ${instanceId}:`, error)
  }
  return settings.get(instanceId) ?? null
}
