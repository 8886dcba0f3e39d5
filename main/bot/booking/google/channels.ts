import { config } from '../../../config.ts'
import { onCall, onMessage, openExternal } from '../../../shell/index.ts'

export { isConfigured } from './setup.ts'

export function googleChannels(): void {
  onCall('google-access', async (_page, refreshToken) => {
    const { hasAccess } = await import('./account.ts')
    return hasAccess(refreshToken)
  })
  onMessage('open-url-google', async (_page, instanceId) => {
    if (config.PEXARO_DASHBOARD_URL) return openExternal(`${config.PEXARO_DASHBOARD_URL}/verificar-usuario`)
    const { openAccounts } = await import('./page.ts')
    await openAccounts(instanceId)
  })
}
