import { config } from '../../../config.ts'
import { onMessage, openExternal } from '../../../shell/index.ts'

export { isConfigured } from './account.ts'

export function googleChannels(): void {
  onMessage('open-url-google', () => openExternal(`${config.PEXARO_DASHBOARD_URL}/verificar-usuario`))
}
