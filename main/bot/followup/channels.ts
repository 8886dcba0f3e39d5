import type { FollowUpEdit } from '../../../shared/followups.ts'
import { onCall, onMessage, sendIPCToFrontend } from '../../shell/index.ts'

/** The owner's look into the funnel. */
export function followUpChannels(): void {
  onMessage('load_followup', async (page, instanceId) => {
    const { followUps } = await import('./records.ts')
    page.send('load_followup_reply', followUps.read(instanceId), instanceId)
  })
  onCall('alterar_followUp', (_page, edit) => saveEdit(edit))
  onCall('excluir_followUp', (_page, edit) => saveEdit(edit))
}

async function saveEdit({ instanceId, followUpData, base }: FollowUpEdit): Promise<{ success: boolean }> {
  const [{ followUps }, { mergeFollowUps }] = await Promise.all([import('./records.ts'), import('./merge.ts')])
  const records = base ? mergeFollowUps(base, followUps.read(instanceId), followUpData) : followUpData
  const success = followUps.write(instanceId, records)
  if (success) sendIPCToFrontend('load_followup_reply', records, instanceId)
  return { success }
}
