import { after, inBackground, type Timer } from '../../timing.ts'
import type { ProtocolSocket } from './library.ts'

/** A batch is through when nothing more of it has come for so long. */
const BATCH_PAUSE_MS = 200

const NEXT_BATCH = { tag: 'ib', attrs: {}, content: [{ tag: 'offline_batch', attrs: { count: '100' } }] }

/**
 * Fetches what came in while the account was away. WhatsApp hands it over in batches, each when it is asked for, and
 * holds everything new back until all is through. The client asks for the first batch only.
 */
export function fetchMissed(socket: ProtocolSocket): void {
  const { ws } = socket
  let isBehind = true
  let nextBatch: Timer | undefined

  // The frames of the greeting are no nodes, and have no attributes.
  ws.on('frame', ({ attrs }) => {
    if (!isBehind || !attrs?.offline) return
    nextBatch?.cancel()
    nextBatch = after(BATCH_PAUSE_MS, () => {
      if (ws.isOpen) inBackground('Mensagens guardadas não pedidas', () => socket.sendNode(NEXT_BATCH))
    })
  })
  ws.on('CB:ib,,offline', () => {
    isBehind = false
    nextBatch?.cancel()
  })
}
