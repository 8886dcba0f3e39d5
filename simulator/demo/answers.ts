import type { ConnectionStatus } from '../../shared/whatsapp.ts'
import type { Message } from '../whatsapp/types.ts'

/** What `GET /api/state` answers. */
export interface State {
  now: string
  /** The address of the application's page, ready to open. */
  window: string
  /** An address that takes any webhook. */
  hooks: string
  instances: Record<string, InstanceState>
}

export interface InstanceState {
  status: ConnectionStatus
  /** The text of the code that waits to be scanned. */
  qr: string | null
}

/** A message in the answer to `GET /api/messages`. */
export interface ChatMessage {
  id: string
  at: string
  from: Message['from']
  kind: Message['kind']
  text?: string
  caption?: string
  fileName?: string
  mimetype?: string
  base64?: string
  /** The id of the message that it answers. */
  quotes?: string
  /** What the receiver's phone says is wrong with the message. */
  warning?: string
}

/** What the other side of a chat is shown to be doing at this moment. */
export interface Activity {
  kind: 'composing' | 'recording' | null
}
