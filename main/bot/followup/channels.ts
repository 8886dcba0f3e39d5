import type { FollowUpRecord } from '../../../shared/followups.ts'
import { onCall, onMessage, type Page } from '../../shell/index.ts'
import { mergeFollowUps } from './merge.ts'
import { followUps } from './records.ts'

type Records = readonly FollowUpRecord[]

/** What each page last got or saved of each account's funnel. */
const copies = new WeakMap<Page, Map<string, Records>>()

function rememberCopy(page: Page, instanceId: string, records: Records): Records {
  const known = copies.get(page) ?? new Map<string, Records>()
  copies.set(page, known.set(instanceId, records))
  return records
}

function saveEdit(page: Page, edit: { instanceId: string; followUpData: Records }): { success: boolean } {
  const { instanceId, followUpData } = edit
  const current = followUps.read(instanceId)
  const base = copies.get(page)?.get(instanceId) ?? current
  rememberCopy(page, instanceId, followUpData)
  return { success: followUps.write(instanceId, mergeFollowUps(base, current, followUpData)) }
}

/** The owner's look into the funnel. */
export function followUpChannels(): void {
  onMessage('load_followup', (page, instanceId) => {
    page.send('load_followup_reply', rememberCopy(page, instanceId, followUps.read(instanceId)), instanceId)
  })
  onCall('alterar_followUp', saveEdit)
  onCall('excluir_followUp', saveEdit)
}
