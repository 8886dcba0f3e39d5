import type { ConnectionStatus } from '../../shared/channels.ts'

/** How an account stands with WhatsApp, as its owner sees it. */
export type ConnectionPhase =
  'disconnected' | 'connecting' | 'pairing' | 'finishing' | 'connected' | 'retrying' | 'offline'

export interface InstanceConnection {
  phase: ConnectionPhase
  /** The picture of the code that pairs a phone, while there is one to scan. */
  qrCode: string | null
}

export const noConnection: InstanceConnection = { phase: 'disconnected', qrCode: null }

/** The main process tries again after every close, so a further attempt is no news until it succeeds. */
export function afterStatus(earlier: InstanceConnection, status: ConnectionStatus): InstanceConnection {
  if (status === 'open') return { phase: 'connected', qrCode: null }
  // WhatsApp closes the line once a code has been scanned, and when nobody has scanned it for long.
  if (status === 'close') return { phase: earlier.phase === 'pairing' ? 'finishing' : 'retrying', qrCode: null }
  return earlier.phase === 'disconnected' ? { phase: 'connecting', qrCode: null } : earlier
}
