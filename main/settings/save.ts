import { channels } from '../../shared/channels.ts'
import { usesSameService } from '../../shared/engines.ts'
import type { InstanceSettings } from '../../shared/settings.ts'
import { sendIPCToFrontend } from '../shell/index.ts'
import { settings } from '../state.ts'
import { getSettingsFilePath, writeJson } from '../storage/index.ts'
import { reportAssistant } from '../whatsapp/status.ts'

/** Replaces an account's settings; they count from here on, also when the file cannot be written. */
export function saveSettings(instanceId: string, record: InstanceSettings, indent?: number): void {
  const path = getSettingsFilePath(instanceId)
  const former = settings.get(instanceId)
  settings.set(instanceId, record)
  // What a service has said of the former key says nothing of this one.
  if (former && !usesSameService(former, record)) reportAssistant(instanceId)
  writeJson(path, record, indent)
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
