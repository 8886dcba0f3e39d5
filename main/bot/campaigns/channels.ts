import { onCall, onMessage } from '../../shell/index.ts'

/** The owner's campaigns, as the window shows and changes them. */
export function campaignChannels(): void {
  onMessage('LOAD_CAMPANHAS', async (page, instanceId) => {
    const { campaigns } = await import('./store.ts')
    page.send('LOAD_CAMPANHAS_reply', campaigns.read(instanceId), instanceId)
  })
  onMessage('ADD_CAMPANHA', async (page, { instanceId, campanha }) => {
    const { add } = await import('./editing.ts')
    page.send('ADD_CAMPANHA_reply', add(instanceId, campanha))
  })
  onMessage('UPDATE_CAMPANHA', async (page, { instanceId, campanha }) => {
    const { edit } = await import('./editing.ts')
    page.send('UPDATE_CAMPANHA_reply', edit(instanceId, campanha))
  })
  onMessage('DELETE_CAMPANHA', async (page, { instanceId, campanhaId }) => {
    const { remove } = await import('./editing.ts')
    page.send('DELETE_CAMPANHA_reply', remove(instanceId, campanhaId))
  })
  onMessage('GET_CAMPANHA_BY_ID', async (page, { instanceId, campanhaId }) => {
    const { getCampanhaById } = await import('./store.ts')
    page.send('GET_CAMPANHA_BY_ID_reply', { success: true, campanha: getCampanhaById(instanceId, campanhaId) ?? null })
  })
  onCall('continue-campaign', async (_page, { instanceId, campanhaId }) => {
    const { goOn } = await import('./editing.ts')
    return goOn(instanceId, campanhaId)
  })
  onCall('check-whatsapp-numbers', async (page, { instanceId, numbers }) => {
    const { accountsOf } = await import('../numbers/index.ts')
    return accountsOf(instanceId, numbers, (done, total) => page.send('numbers-checked', { instanceId, done, total }))
  })
}
