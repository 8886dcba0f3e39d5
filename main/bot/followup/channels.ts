import type { FollowUpRecord } from '../../../shared/followups.ts'
import { onCall, onMessage, type Page } from '../../shell/index.ts'

type Records = readonly FollowUpRecord[]

/** What each page last got or saved of each account's funnel. */
const copies = new WeakMap<Page, Map<string, Records>>()

function rememberCopy(page: Page, instanceId: string, records: Records): Records {
  const known = copies.get(page) ?? new Map<string, Records>()
  copies.set(page, known.set(instanceId, records))
  return records
}

async function saveEdit(page: Page, edit: { instanceId: string; followUpData: Records }) {
  const { instanceId, followUpData } = edit
  const [{ followUps }, { saveMerged }] = await Promise.all([import('./records.ts'), import('./merge.ts')])
  const base = copies.get(page)?.get(instanceId) ?? followUps.read(instanceId)
  rememberCopy(page, instanceId, followUpData)
  return { success: saveMerged(instanceId, base, followUpData) }
}

/** The owner's look into the funnel. */
export function followUpChannels(): void {
  onMessage('load_followup', async (page, instanceId) => {
    const { followUps } = await import('./records.ts')
    page.send('load_followup_reply', rememberCopy(page, instanceId, followUps.read(instanceId)), instanceId)
  })
  onMessage('load-followup-troubles', async (page, instanceId) => {
    const { writingTroubles } = await import('./writing.ts')
    page.send('followup-troubles', writingTroubles(instanceId), instanceId)
  })
  onCall('alterar_followUp', saveEdit)
  onCall('excluir_followUp', saveEdit)
}
