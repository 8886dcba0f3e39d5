import type { FollowUpRecord } from '../../../shared/followups.ts'
import { onCall, onMessage, type Page, PageCopies } from '../../shell/index.ts'

type Records = readonly FollowUpRecord[]

const copies = new PageCopies<Records>()

async function saveEdit(page: Page, edit: { instanceId: string; followUpData: Records }) {
  const { instanceId, followUpData } = edit
  const [{ followUps }, { mergeFollowUps }] = await Promise.all([import('./records.ts'), import('./merge.ts')])
  const current = followUps.read(instanceId)
  const base = copies.get(page, instanceId) ?? current
  const success = followUps.write(instanceId, mergeFollowUps(base, current, followUpData))
  if (success) copies.set(page, instanceId, followUpData)
  return { success }
}

/** The owner's look into the funnel. */
export function followUpChannels(): void {
  onMessage('load_followup', async (page, instanceId) => {
    const { followUps } = await import('./records.ts')
    const records = followUps.read(instanceId)
    page.send('load_followup_reply', records, instanceId)
    copies.sent(page, instanceId, records)
  })
  onCall('alterar_followUp', saveEdit)
  onCall('excluir_followUp', saveEdit)
}
