import { existsSync } from 'node:fs'
import { newSettings } from '../../shared/defaults.ts'
import { isSameJson } from '../../shared/merge.ts'
import type { InstanceSettings } from '../../shared/settings.ts'
import { getCredentialsFilePath, getFollowUpFilePath, readJson } from '../storage/index.ts'

/**
 * Whether customers may know an account's words, such as the one that ends the reminders. Customers who were only
 * answered know none.
 */
export function hasBeenRead(instanceId: string, settings: InstanceSettings): boolean {
  const { FOLLOW_UP, OPT_OUT_FOLLOWUP, AGENDAMENTO_FLAG, ASAAS } = settings
  const tellsThem = [FOLLOW_UP, OPT_OUT_FOLLOWUP].includes('habilitada') || AGENDAMENTO_FLAG || ASAAS
  const isConnected = existsSync(getCredentialsFilePath(instanceId))
  return (isConnected && tellsThem) || !isSameJson(readJson(getFollowUpFilePath(instanceId)), [])
}

/** What the owner has left as it was, in the language that he has chosen since. */
export function translatedDefaults(record: InstanceSettings, formerLanguage: string): Partial<InstanceSettings> {
  const former = newSettings(formerLanguage)
  const present = newSettings(record.LANG)
  const keys = Object.keys(former) as (keyof InstanceSettings)[]
  const untouched = keys.filter(key => isSameJson(record[key], former[key]))
  return Object.fromEntries(untouched.map(key => [key, present[key]]))
}
