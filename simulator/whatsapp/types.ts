import type { AnyMessageContent, WAMessageContent } from 'baileys'
import type { LoadProtocol } from '../../main/whatsapp/client/index.ts'
import type { ConnectionStatus } from '../../shared/channels.ts'

/** WhatsApp as it is seen from the application: the phones of customers and owners, and what lies between. */
export interface Network {
  /** What the application loads in place of the installed client. */
  loadProtocol: LoadProtocol
  /** The phone with this number; the same one for every call. */
  phone(number: string, name?: string): Phone
  group(subject: string, ...members: Phone[]): Group
  /** Every instance that has opened a session, by its id. */
  instances: ReadonlyMap<string, Instance>
  /** Messages that are sent in the course of this work reach each instance as one event. */
  together(work: () => Promise<unknown>): Promise<void>
  /** The internet is gone: sessions break, and new ones find nobody. */
  goesDown(): Promise<void>
  comesBack(): void
  /** This computer's clock is wrong: it is ahead of WhatsApp's by so much. */
  computerIsAhead(milliseconds: number): void
  /** The files of earlier messages can no longer be downloaded. */
  forgetsFiles(): void
  /** Ends what still runs. */
  close(): void
}

/** One instance of the application as WhatsApp sees it. */
export interface Instance {
  id: string
  status: ConnectionStatus
  /** The text of the code that the instance offers for pairing at this moment. */
  qr?: string
  /** The phone that the instance is paired with. */
  phone?: Phone
  /** The connection breaks; the pairing stays valid. */
  drops(): Promise<void>
}

/** What one phone and somebody else write to each other, seen on this phone. */
export interface Chat {
  writes(...texts: string[]): Promise<Message[]>
  /** The phone gives each message an id; whoever tampers with it may choose one. */
  sends(content: Sendable, id?: string): Promise<Message>
  /** Sends something that the linked devices cannot decrypt. */
  scrambles(): Promise<Message>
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
  /** Messages from this phone disappear after a while, and are wrapped accordingly. */
  disappearing: boolean
  to(partner: Phone | Group | string): Chat
  /** Pairs the instance that shows this code, as the phone's camera would. */
  scans(qr: string): Promise<void>
  /** Takes the instance off the phone's list of linked devices. */
  unlinks(instanceId: string): Promise<void>
  /** Shows something to all contacts, as a status. */
  posts(text: string): Promise<Message>
}

/** By LID with the phone number beside it, by phone number with the LID beside it, or by LID alone. */
export type Addressing = 'lid' | 'phone' | 'hidden'

export interface Group {
  id: string
  subject: string
  members: Phone[]
}

export interface Message {
  id: string
  at: Date
  /** Who wrote it: the application, the owner on the paired phone, or the customer. */
  from: 'app' | 'owner' | 'customer'
  kind: 'text' | 'image' | 'video' | 'audio' | 'voice' | 'document' | 'sticker' | 'location' | 'contact' | 'other'
  text?: string
  caption?: string
  fileName?: string
  mimetype?: string
  file?: Buffer
}
