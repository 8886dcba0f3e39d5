import type { ConnectionNews } from '../../shared/channels.ts'
import type { CloseReason } from '../../shared/whatsapp.ts'

/** How an account stands with WhatsApp, as its owner sees it. */
export type ConnectionPhase =
  | 'disconnected'
  | 'connecting'
  | 'pairing'
  | 'finishing'
  | 'connected'
  | 'retrying'
  | 'offline'
  | Exclude<CloseReason, 'restart' | 'lost'>

export interface InstanceConnection extends Partial<Omit<ConnectionNews, 'instanceId' | 'status'>> {
  phase: ConnectionPhase
  /** The picture of the code that pairs a phone, while there is one to scan. */
  qrCode: string | null
}

export const noConnection: InstanceConnection = { phase: 'disconnected', qrCode: null }

/** Nothing happens in these until the owner connects the account. */
const phasesOfOwner: ConnectionPhase[] = [
  'disconnected',
  'unscanned',
  'loggedOut',
  'usedElsewhere',
  'banned',
  'unsupported',
]

export const waitsForOwner = (phase: ConnectionPhase): boolean => phasesOfOwner.includes(phase)

/** A further attempt is no news until it succeeds, unless it is the owner's. */
export function afterStatus(
  earlier: InstanceConnection,
  { status, reason, ...news }: Pick<ConnectionNews, 'status'> & Partial<ConnectionNews>,
): InstanceConnection {
  if (status === 'open') return { ...news, reason, phase: 'connected', qrCode: null }
  if (status === 'close') return { ...news, phase: phaseAfterClose(earlier, reason), qrCode: null }
  return waitsForOwner(earlier.phase) ? { phase: 'connecting', qrCode: null } : earlier
}

function phaseAfterClose({ phase }: InstanceConnection, reason: ConnectionNews['reason']): ConnectionPhase {
  switch (reason) {
    case undefined:
      return 'disconnected'
    // WhatsApp closes the line once a code has been scanned.
    case 'restart':
      return phase === 'pairing' ? 'finishing' : 'retrying'
    // The next attempt comes with a newer version; only when there is none, the owner has to see to it.
    case 'outdated':
    // Virus scanners and backups let go of a file after a moment.
    case 'held':
      return phase === 'retrying' ? reason : 'retrying'
    case 'lost':
    case 'limited':
      return 'retrying'
    default:
      return reason
  }
}
