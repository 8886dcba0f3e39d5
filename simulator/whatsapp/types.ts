import type { AnyMessageContent, WAMessageContent, WAVersion } from 'baileys'
import type { LoadProtocol } from '../../main/whatsapp/client/index.ts'
import type { ConnectionStatus } from '../../shared/whatsapp.ts'

/** WhatsApp as it is seen from the application: the phones of customers and owners, and what lies between. */
export interface Network {
  /** The installed client as the application loads it, which finds this network in the place of the real one. */
  loadProtocol: LoadProtocol
  /** The phone with this number; the same one for every call. */
  phone(number: string, name?: string): Phone
  group(subject: string, ...members: Phone[]): Group
  /** Every instance that has opened a session, by its id. */
  instances: ReadonlyMap<string, Instance>
  /** What WhatsApp puts up with; without limits unless a test sets some. */
  limits: Limits
  /** Messages that are sent in the course of this work reach each instance at the same moment. */
  together(work: () => Promise<unknown>): Promise<void>
  /** The internet is gone: lines go dead, and new sessions find nobody. */
  goesDown(): Promise<void>
  comesBack(): void
  /** Something else answers in WhatsApp's place, with this HTTP status, until it is called without one. */
  answersInstead(status?: number): void
  /** WhatsApp releases a version and from now on refuses everybody who comes with an older one. */
  releasesVersion(): WAVersion
  /** This computer's clock is wrong: it is ahead of WhatsApp's by so much. */
  computerIsAhead(milliseconds: number): void
  /** This computer takes so long to decipher a message. */
  computerIsSlow(milliseconds: number): void
  /** The files of earlier messages can no longer be downloaded. */
  forgetsFiles(): void
  /** Ends what still runs. */
  close(): void
}

/** How much WhatsApp puts up with. Nobody outside knows the real figures. */
export interface Limits {
  /**
   * An account that writes to more people who have never written to it may not do so for a day or two, and in the end
   * never again (463).
   */
  strangersPerDay: number
  /** Messages beyond are refused (429). */
  messagesPerSecond: number
  /** Numbers beyond are not looked up (429). */
  lookUpsPerMinute: number
}

/** One instance of the application as WhatsApp sees it. */
export interface Instance {
  id: string
  status: ConnectionStatus
  /** The text of the code that the client offers for pairing at this moment; the window shows it with the newest secret. */
  qr?: string
  /** The phone that the instance is paired with. */
  phone?: Phone
  /** Messages come marked as if they had waited for the instance, as live ones do now and then. */
  seemsLate: boolean
  /** The connection breaks; the pairing stays valid. */
  drops(): Promise<void>
  /** The line goes dead: what is sent is lost, and the instance notices it only after a while. */
  goesDead(): Promise<void>
  /** WhatsApp ends the session with this code, and refuses the next ones for as long as it means it. */
  closes(code: ClosingCode, details?: Ban): Promise<void>
}

export const closingCodes = [401, 402, 403, 405, 406, 409, 411, 428, 440, 500, 503, 515] as const
export type ClosingCode = (typeof closingCodes)[number]

/** What the client is told about the ban behind a 402: a code for the reason, and the seconds that are left. */
export interface Ban {
  code: number
  expire: number
}

/** What one phone and somebody else write to each other, seen on this phone. */
export interface Chat {
  writes(...texts: string[]): Promise<Message[]>
  /** The phone gives each message an id; `id` is that of a phone that somebody has tampered with. */
  sends(content: Sendable, id?: string): Promise<Message>
  /** Writes or sends something in answer to an earlier message of the chat, which goes along. */
  answers(message: Message, answer: string | Sendable): Promise<Message>
  /** Sends what the linked devices cannot decrypt. Where there is a content, they get it when they ask again. */
  scrambles(content?: Sendable): Promise<Message>
  /** Sends something that can be looked at once, on the phone only. */
  sendsOnce(content: Sendable): Promise<Message>
  /** Writes after a click on an advertisement: the linked devices have to ask their own phone what it says. */
  writesFromAd(text: string): Promise<Message>
  /** Calls, and gives up when nobody answers. */
  calls(): Promise<void>
  /** Reads what has come in. */
  looks(): Promise<void>
  /** The texts that came in, oldest first. */
  received: string[]
  /** All that came in. */
  inbox: Message[]
  /** Both sides of the conversation. */
  history: Message[]
  /** The ids of this phone's messages that the other side has read. */
  reads: string[]
  /** What the other side was shown to be doing: "composing", "recording", "paused". */
  typing: { kind: string; at: Date }[]
}

/** What the client's own `sendMessage` accepts, or a ready content record for what it cannot write. */
export type Sendable = AnyMessageContent | { content: WAMessageContent }

/** A person's phone. What it does without saying to whom concerns the phone of the instance "default". */
export interface Phone extends Chat {
  number: string
  name: string
  /** The person's address that does not show the number. */
  lid: string
  /** How the person is named to linked devices; "lid" unless it is set. */
  addressing: Addressing
  /** False for a number without WhatsApp. */
  hasAccount: boolean
  /** The seconds after which messages disappear from this phone's chats. */
  disappearing?: number
  /** What the phone says by itself, as if its owner wrote, to who writes for the first time or after two weeks. */
  greeting?: string
  /** What the phone says to everybody who writes, in place of the greeting, while nobody is there. */
  absence?: string
  /** When it scans a code, WhatsApp wants one with a new secret first, which it has to scan, too. */
  renewsSecrets?: boolean
  /** Whether it tells its owner of new messages; a linked device that is online keeps it from that. */
  rings: boolean
  to(partner: Phone | Group | string): Chat
  /** Pairs the instance that shows this code, as the phone's camera would. */
  scans(qr: string): Promise<void>
  /** Takes the instance off the phone's list of linked devices. */
  unlinks(instanceId: string): Promise<void>
  /** Shows something to all contacts, as a status; without a text, what their linked devices cannot decrypt. */
  posts(text?: string): Promise<Message>
  /** Cannot decrypt the next messages that it gets: it asks for each again, and shows that it waits. */
  cannotRead(messages?: number): void
  /** Asks once more for what it waits for. */
  asksAgain(): Promise<void>
}

/** By LID with the phone number beside it, by phone number with the LID beside it, or by LID alone. */
type Addressing = 'lid' | 'phone' | 'hidden'

export interface Group {
  id: string
  subject: string
  members: Phone[]
}

export interface Message {
  id: string
  at: Date
  /** The writer: the application, the owner on the paired phone, or the customer. */
  from: 'app' | 'owner' | 'customer'
  /** "waiting" is what the phone cannot decrypt: it waits to be sent it once more. */
  kind:
    | 'text'
    | 'image'
    | 'video'
    | 'audio'
    | 'voice'
    | 'document'
    | 'sticker'
    | 'location'
    | 'contact'
    | 'order'
    | 'poll'
    | 'product'
    | 'waiting'
    | 'other'
  text?: string
  caption?: string
  fileName?: string
  mimetype?: string
  file?: Buffer
  /** The id of the message that it answers. */
  quotes?: string
  /** What the phone of the receiver says is wrong with the message. */
  warning?: string
}
