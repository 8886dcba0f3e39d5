import { config } from '../../../config.ts'
import { onMessage, openExternal } from '../../../shell/index.ts'

export { isConfigured } from './account.ts'

export function googleChannels(): void {
  onMessage('open-url-google', async (_page, instanceId) => {
    if (config.PEXARO_DASHBOARD_URL) return openExternal(`${config.PEXARO_DASHBOARD_URL}/verificar-usuario`)
    const { openAccounts } = await import('./page.ts')
    await openAccounts(instanceId)
  })
}
