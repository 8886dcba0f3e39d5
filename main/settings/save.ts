import { existsSync } from 'node:fs'
import { channels } from '../../shared/channels.ts'
import { usesSameService } from '../../shared/engines.ts'
import type { InstanceSettings } from '../../shared/settings.ts'
import { sendIPCToFrontend } from '../shell/index.ts'
import { settings } from '../state.ts'
import { getSettingsFilePath, writeJson } from '../storage/index.ts'
import { inRounds } from '../timing.ts'
import { reportAssistant } from '../whatsapp/status.ts'

const RETRY_MS = 10_000

const unwritten = new WeakSet<InstanceSettings>()

/** Whether an account's file holds all that memory knows: what the disk has refused is not there yet. */
export const isStored = (instanceId: string): boolean =>
  existsSync(getSettingsFilePath(instanceId)) && !unwritten.has(settings.get(instanceId)!)

/** Replaces an account's settings, which count from here on. Raises where the disk refuses them, and tries again later. */
export function saveSettings(instanceId: string, record: InstanceSettings, indent?: number): void {
  const path = getSettingsFilePath(instanceId)
  const former = settings.get(instanceId)
  settings.set(instanceId, record)
  // What a service has said of the former key says nothing of this one.
  if (former && !usesSameService(former, record)) reportAssistant(instanceId)
  try {
    writeJson(path, record, indent)
  } catch (error) {
    unwritten.add(record)
    const end = inRounds('Configurações não gravadas', RETRY_MS, () => {
      if (settings.get(instanceId) === record) {
        writeJson(path, record, indent)
        unwritten.delete(record)
      }
      end()
    })
    throw error
  }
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

/** Every page shows what was changed elsewhere; what its owner edits there stays on top. */
export function showSettings(instanceId: string): void {
  sendIPCToFrontend(channels.LOAD_SETTINGS_REPLY, settings.get(instanceId)!, instanceId)
}
