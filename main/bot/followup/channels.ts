import type { FollowUpEdit } from '../../../shared/followups.ts'
import { numberOf } from '../../../shared/phone-numbers.ts'
import { adicionarNumeroNaBlacklist } from '../../settings/index.ts'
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
  const [{ followUps, hasOptedOut }, { mergeFollowUps }] = await Promise.all([
    import('./records.ts'),
    import('./merge.ts'),
  ])
  const former = followUps.read(instanceId)
  const records = base ? mergeFollowUps(base, former, followUpData) : followUpData
  if (!followUps.write(instanceId, records)) return { success: false }
  sendIPCToFrontend('load_followup_reply', records, instanceId)
  // Customers whom the owner has just opted out get no campaigns either.
  const optOuts = records.filter(record => hasOptedOut(record) && !former.includes(record))
  for (const { numero } of optOuts) adicionarNumeroNaBlacklist(numberOf(numero), instanceId)
  return { success: true }
}
