import { type ConnectionStatus, channels } from '../../../shared/channels.ts'
import { type Page, sendIPCToFrontend } from '../../shell/index.ts'

/** How an instance's connection stands, as the window was told last. */
interface News {
  status: ConnectionStatus
  qrCodeBase64?: string
}

const latest = new Map<string, News>()

export function reportStatus(instanceId: string, status: ConnectionStatus): void {
  latest.set(instanceId, { status })
  sendIPCToFrontend(channels.STATUS_UPDATE, { status, instanceId })
}

/** Shows the code that pairs a phone, unless the connection has changed while it was being drawn. */
export async function reportQrCode(instanceId: string, text: string): Promise<void> {
  const news = latest.get(instanceId)
  const { default: qrcode } = await import('qrcode')
  const qrCodeBase64 = await qrcode.toDataURL(text)
  if (!news || latest.get(instanceId) !== news) return
  news.qrCodeBase64 = qrCodeBase64
  sendIPCToFrontend(channels.START_WHATS, { qrCodeBase64, instanceId })
}

export function reportEnd(instanceId: string): void {
  if (latest.delete(instanceId)) sendIPCToFrontend(channels.STATUS_UPDATE, { status: 'close', instanceId })
}

/** Tells a page that has just loaded what it missed. */
export function catchUp(page: Page): void {
  for (const [instanceId, { status, qrCodeBase64 }] of latest) {
    page.send(channels.STATUS_UPDATE, { status, instanceId })
    if (qrCodeBase64) page.send(channels.START_WHATS, { qrCodeBase64, instanceId })
  }
}
