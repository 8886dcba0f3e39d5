import type { AnyMessageContent, MessageUpsertType, WAMessage, WAMessageKey } from 'baileys'
import type { ConnectionStatus } from './channels.ts'

export type WaMessage = WAMessage
export type WaMessageKey = WAMessageKey

/** One account's open line to WhatsApp: the part of the protocol client's session that the application uses. */
export interface WaSession {
  isConnected(): boolean
  /** WhatsApp's time in milliseconds since 1970; this computer's clock may be wrong. */
  now(): number
  /** The account; absent until a phone has been paired. */
  readonly user?: { id: string; name?: string; lid?: string }
  /** The client's own record of which phone number stands behind a LID address. */
  readonly signalRepository?: { lidMapping?: { getPNForLID(lid: string): Promise<string | null> } }
  on<E extends keyof SessionEvents>(event: E, listener: (update: SessionEvents[E]) => void): void
  sendMessage(chatId: string, content: AnyMessageContent): Promise<{ key?: { id?: string | null } } | undefined>
  sendPresenceUpdate(kind: 'composing' | 'recording' | 'paused', chatId: string): Promise<void>
  readMessages(keys: WaMessageKey[]): Promise<void>
  onWhatsApp(...numbers: string[]): Promise<{ jid: string; exists: boolean }[] | undefined>
  /** Takes the application off the account's list of devices; the session then closes as logged out. */
  logout(reason?: string): Promise<void>
  /** Closes the connection; the session then reports a close like any other. */
  end(error: Error): void
  /**
   * Ends the session for good, after a last log-out if wanted: it reports nothing more, and once this resolves it has
   * written its last file.
   */
  release(options?: { logOut?: boolean }): Promise<void>
}

export interface SessionEvents {
  'connection.update': {
    connection?: ConnectionStatus
    /** The text of a new pairing code. */
    qr?: string
    /** With a close: why. */
    error?: Error
    /** With a close: the account no longer knows this device. */
    loggedOut?: boolean
  }
  /** Type "notify" is what just arrived; "append" is what the session missed while it was away. */
  'messages.upsert': { type: MessageUpsertType; messages: WaMessage[] }
}
