import { randomBytes } from 'node:crypto'
import type { AuthenticationCreds } from 'baileys'
import { inBackground } from '../../timing.ts'
import type { ProtocolSocket } from './library.ts'

/**
 * When a phone has scanned a code, WhatsApp may want one with a new secret, of which the client knows nothing. Makes that
 * secret and shows the code with it; the owner scans again.
 */
export function renewSecret(socket: ProtocolSocket, creds: AuthenticationCreds): void {
  const { ev, ws } = socket
  let code: string | undefined
  ev.on('connection.update', ({ qr }) => {
    code = qr ?? code
  })
  ws.on('CB:notification,type:companion_reg_refresh', ({ attrs: { id, from, type } }) => {
    if (creds.me) return
    // The client cannot confirm anything before it is paired.
    const ack = { tag: 'ack', attrs: { id: id!, to: from!, class: 'notification', type: type! } }
    inBackground('Pedido de outro código não confirmado', () => socket.sendNode(ack))
    creds.advSecretKey = randomBytes(32).toString('base64')
    // Whatever code comes from the client is shown with the newest secret.
    ev.emit('connection.update', { qr: code })
  })
}

/** A code with the newest secret: the client goes on showing its first one. */
export const withNewestSecret = (code: string, { advSecretKey }: AuthenticationCreds): string =>
  code.split(',').with(3, advSecretKey).join(',')
