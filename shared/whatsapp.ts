import type { AnyMessageContent, MessageUpsertType, WAMessage, WAMessageKey } from 'baileys'
import { MINUTE_MS } from './units.ts'

export type WaMessage = WAMessage
export type WaMessageKey = WAMessageKey

/** After a longer break, what customers wrote meanwhile is the owner's to answer. */
export const LONGEST_PAUSE_MS = 10 * MINUTE_MS

export type ConnectionStatus = 'connecting' | 'open' | 'close'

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
  /** Resolves when WhatsApp has taken the message. Rejects with `MessageRefused` when it does not want it. */
  sendMessage(chatId: string, content: AnyMessageContent, how?: SendingOptions): Promise<void>
  sendPresenceUpdate(kind: 'composing' | 'recording' | 'paused', chatId: string): Promise<void>
  readMessages(keys: WaMessageKey[]): Promise<void>
  /** Asks the account's own phone for a message that could not be read here. It arrives like a new one. */
  askPhoneFor(message: WaMessage): Promise<void>
  onWhatsApp(...numbers: string[]): Promise<{ jid: string; exists: boolean }[] | undefined>
  /** Takes the application off the account's list of devices; the session then closes as logged out. */
  logout(): Promise<void>
  /** Closes the connection; the session then reports a close like any other. */
  end(error: Error): void
  /**
   * Ends the session for good, after a last log-out if wanted: it reports nothing more, and once this resolves it has
   * written its last file.
   */
  release(options?: { logOut?: boolean }): Promise<void>
}

interface SendingOptions {
  /** A message that is sent again keeps its id: phones show it once. */
  id?: string
  /** The seconds after which the message disappears, in a chat where messages do. */
  ephemeralExpiration?: number
}

/** WhatsApp does not want a message. It must not be repeated: every attempt counts against the account. */
export class MessageRefused extends Error {
  /** Set where the account may not write to new customers for a while. */
  readonly limit?: Limit

  constructor(code: string, limit?: Limit) {
    super(`O WhatsApp recusou a mensagem (${code})`)
    this.limit = limit
  }
}

export interface SessionEvents {
  'connection.update': {
    connection?: ConnectionStatus
    /** The text of a new pairing code. */
    qr?: string
    /** What happened; comes with a close. */
    closing?: Closing
    /** It has handed over what came in while the account was away. */
    hasFetched?: boolean
    /** WhatsApp keeps the account from writing to new customers, or no longer does. */
    limit?: Limit
  }
  /** Type "notify" is what just arrived; "append" is what the session missed while it was away. */
  'messages.upsert': { type: MessageUpsertType; messages: WaMessage[] }
}

/** What a session's end means for its account. */
export type CloseReason =
  /** The session begins anew at once: a phone has just been paired, or WhatsApp wants it so. */
  | 'restart'
  /** Nobody can be reached, or the line broke. */
  | 'lost'
  /** WhatsApp itself has ended the session, or not let it in, and does not say why. */
  | 'refused'
  /** Nobody has scanned any of the codes. */
  | 'unscanned'
  /** The phone has taken the application off its list of devices. */
  | 'loggedOut'
  /** The same pairing is in use on another computer. */
  | 'usedElsewhere'
  /** The account is banned for a while. */
  | 'suspended'
  /** The account is banned, or its phone is gone. */
  | 'banned'
  /** WhatsApp no longer speaks this version of its protocol. */
  | 'outdated'
  /** WhatsApp does not accept this program, or the phone cannot have other devices. */
  | 'unsupported'

export interface Closing {
  reason: CloseReason
  /** When that ends by itself, in milliseconds since 1970. */
  until?: number
  error?: Error
}

/** The error's message where the owner has disconnected the account himself. */
export const DISCONNECTED = 'Desconectada pelo dono'

/** Whether the account has to be paired anew; another one may be. */
export const endsPairing = ({ reason }: Closing): boolean => reason === 'loggedOut' || reason === 'banned'

export interface Limit {
  isActive: boolean
  /** When it ends, in milliseconds since 1970. */
  until?: number
}
