import { existsSync } from 'node:fs'
import { newSettings } from '../../shared/defaults.ts'
import { isSameJson } from '../../shared/merge.ts'
import type { InstanceSettings } from '../../shared/settings.ts'
import { getCredentialsFilePath, getFollowUpFilePath, readJson } from '../storage/index.ts'

/**
 * Whether customers may know an account's words, such as the one that ends the reminders. Customers who were only
 * answered know none.
 */
function areWordsKnown(instanceId: string, settings: InstanceSettings): boolean {
  const { FOLLOW_UP, OPT_OUT_FOLLOWUP, AGENDAMENTO_FLAG, ASAAS } = settings
  const tellsThem = [FOLLOW_UP, OPT_OUT_FOLLOWUP].includes('habilitada') || AGENDAMENTO_FLAG || ASAAS
  const isConnected = existsSync(getCredentialsFilePath(instanceId))
  return (isConnected && tellsThem) || !isSameJson(readJson(getFollowUpFilePath(instanceId)), [])
}

/** The settings that hold what customers write. */
const customersWords = /^(GATILHO|PALAVRA|INTENCAO)_/

/** What the owner has left as it was, in the language that he has chosen since. Words that customers know stay. */
export function translatedDefaults(
  instanceId: string,
  record: InstanceSettings,
  former: InstanceSettings,
): Partial<InstanceSettings> {
  const before = newSettings(former.LANG)
  const now = newSettings(record.LANG)
  const areKnown = areWordsKnown(instanceId, former)
  const keys = Object.keys(before) as (keyof InstanceSettings)[]
  const untouched = keys.filter(key => isSameJson(record[key], before[key]))
  const translated = untouched.filter(key => !areKnown || !customersWords.test(key))
  return Object.fromEntries(translated.map(key => [key, now[key]]))
}
