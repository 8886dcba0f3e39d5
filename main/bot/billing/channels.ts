import { onMessage } from '../../shell/index.ts'
import { reportBillingKey } from '../../whatsapp/status.ts'

/** What the window can ask for about invoices. */
export function billingChannels(): void {
  onMessage('check-billing', async (_page, { instanceId, key }) => {
    const { isKeyAccepted } = await import('./service.ts')
    reportBillingKey(instanceId, key, !(await isKeyAccepted(key)))
  })
}
