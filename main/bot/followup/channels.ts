import type { FollowUpRecord } from '../../../shared/followups.ts'
import { onCall, onMessage, type Page, PageCopies } from '../../shell/index.ts'

type Records = readonly FollowUpRecord[]

const copies = new PageCopies<Records>()

async function saveEdit(page: Page, edit: { instanceId: string; followUpData: Records }) {
  const { instanceId, followUpData } = edit
  const [{ followUps }, { saveMerged }] = await Promise.all([import('./records.ts'), import('./merge.ts')])
  const base = copies.get(page, instanceId) ?? followUps.read(instanceId)
  copies.set(page, instanceId, followUpData)
  return { success: saveMerged(instanceId, base, followUpData) }
}

/** The owner's look into the funnel. */
export function followUpChannels(): void {
  onMessage('load_followup', async (page, instanceId) => {
    const { followUps } = await import('./records.ts')
    const records = followUps.read(instanceId)
    page.send('load_followup_reply', records, instanceId)
    copies.sent(page, instanceId, records)
  })
  onMessage('load-followup-troubles', async (page, instanceId) => {
    const { writingTroubles } = await import('./writing.ts')
    page.send('followup-troubles', writingTroubles(instanceId), instanceId)
  })
  onCall('alterar_followUp', saveEdit)
  onCall('excluir_followUp', saveEdit)
}
