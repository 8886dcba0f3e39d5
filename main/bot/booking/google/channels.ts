import { config } from '../../../config.ts'
import { onCall, onMessage, openExternal } from '../../../shell/index.ts'
import { hasAccess } from './account.ts'

export { isConfigured } from './account.ts'

export function googleChannels(): void {
  onCall('google-access', (_page, refreshToken) => hasAccess(refreshToken))
  onMessage('open-url-google', async (_page, instanceId) => {
    if (config.PEXARO_DASHBOARD_URL) return openExternal(`${config.PEXARO_DASHBOARD_URL}/verificar-usuario`)
    const { openAccounts } = await import('./page.ts')
    await openAccounts(instanceId)
  })
}
