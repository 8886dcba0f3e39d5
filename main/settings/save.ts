import { existsSync } from 'node:fs'
import { usesSameService } from '../../shared/engines.ts'
import type { InstanceSettings } from '../../shared/settings.ts'
import { settings } from '../state.ts'
import { getSettingsFilePath, keepCopy, writeJson } from '../storage/index.ts'
import { reportAssistant } from '../whatsapp/status.ts'

/** The accounts whose file could not be read: it may hold other settings than the ones in memory. */
export const unread = new Set<string>()

/** Replaces an account's settings; they count from here on, also when the file cannot be written. */
export function saveSettings(instanceId: string, record: InstanceSettings, indent?: number): void {
  const path = getSettingsFilePath(instanceId)
  const former = settings.get(instanceId)
  settings.set(instanceId, record)
  // Nobody has refused another key yet.
  if (former && !usesSameService(former, record)) reportAssistant(instanceId)
  if (unread.has(instanceId) && existsSync(path)) keepCopy(path)
  writeJson(path, record, indent)
  unread.delete(instanceId)
}
