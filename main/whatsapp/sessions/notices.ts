import { type ConnectionStatus, channels } from '../../../shared/channels.ts'
import { isPageOpen, type Page, sendIPCToFrontend } from '../../shell/index.ts'

/** How an instance's connection stands, as the window was told last. */
interface News {
  status: ConnectionStatus
  /** The text of the code that pairs a phone. */
  code?: string
}

const latest = new Map<string, News>()

export function reportStatus(instanceId: string, status: ConnectionStatus): void {
  latest.set(instanceId, { status })
  sendIPCToFrontend(channels.STATUS_UPDATE, { status, instanceId })
}

export async function reportQrCode(instanceId: string, code: string): Promise<void> {
  const news = latest.get(instanceId)
  if (news) news.code = code
  if (isPageOpen()) await showQrCode(instanceId, sendIPCToFrontend)
}

/** Draws the newest code, unless the connection changes meanwhile. */
async function showQrCode(instanceId: string, tell: Page['send']): Promise<void> {
  const code = latest.get(instanceId)?.code
  if (!code) return
  const { default: qrcode } = await import('qrcode')
  const qrCodeBase64 = await qrcode.toDataURL(code)
  if (latest.get(instanceId)?.code === code) tell(channels.START_WHATS, { qrCodeBase64, instanceId })
}

export function reportEnd(instanceId: string): void {
  if (latest.delete(instanceId)) sendIPCToFrontend(channels.STATUS_UPDATE, { status: 'close', instanceId })
}

/** Tells a page that has just loaded what it missed. */
export async function catchUp(page: Page): Promise<void> {
  for (const [instanceId, { status }] of latest) page.send(channels.STATUS_UPDATE, { status, instanceId })
  for (const instanceId of latest.keys()) await showQrCode(instanceId, page.send)
}
