import type { WaMessage } from '../../../shared/whatsapp.ts'

export type Content = NonNullable<WaMessage['message']>

/**
 * With these nobody says anything: they stand beside a content, announce or repeat one, change an earlier message, or are
 * what the phone tells its devices.
 */
const silent = new Set<string>([
  'messageContextInfo',
  'senderKeyDistributionMessage',
  'fastRatchetKeySenderKeyDistributionMessage',
  'albumMessage',
  'associatedChildMessage',
  'reactionMessage',
  'encReactionMessage',
  'editedMessage',
  'secretEncryptedMessage',
  'pinInChatMessage',
  'keepInChatMessage',
  'protocolMessage',
  'call',
  'callLogMesssage',
  'stickerSyncRmrMessage',
  'messageHistoryBundle',
  'messageHistoryNotice',
] satisfies (keyof Content)[])

/** Contents that have several names. */
const usualNames: { [Kind in keyof Content]?: keyof Content } = { ptvMessage: 'videoMessage' }

type Part = { message?: Content | string | null } | string | null

/** What was looked into last: one step after another asks about the same message. */
let latest: { message: Content; layers: Content[] } | undefined

/** A message's content, and what its wrappers hold: WhatsApp wraps what disappears, and documents with a caption. */
function layersOf(message: WaMessage['message']): Content[] {
  if (!message) return []
  if (latest?.message !== message) latest = { message, layers: unwrap(message) }
  return latest.layers
}

function unwrap(content: Content): Content[] {
  let layer = content
  let inner: Content | undefined
  for (const kind of Object.keys(content) as (keyof Content)[]) {
    const part = content[kind] as Part
    const usualName = usualNames[kind]
    if (usualName) layer = { ...layer, [usualName]: part }
    const wrapped = typeof part === 'object' && !silent.has(kind) && part?.message
    if (wrapped && typeof wrapped === 'object') inner = wrapped
  }
  return inner ? [layer, ...unwrap(inner)] : [layer]
}

/** The part of a message with this name, wherever it stands. */
export function partOf<Part extends keyof Content>({ message }: WaMessage, part: Part): Content[Part] {
  return layersOf(message).find(layer => layer[part])?.[part]
}

/** What was typed: a text, or the caption that came with a document. */
export function getTextFromMessage(msg: WaMessage): string | undefined {
  for (const { conversation, extendedTextMessage } of layersOf(msg.message)) {
    const text = conversation || extendedTextMessage?.text
    if (text) return text
  }
  return partOf(msg, 'documentWithCaptionMessage')?.message?.documentMessage?.caption || undefined
}

const isDocument = (msg: WaMessage, names: RegExp, types?: RegExp): boolean => {
  const { fileName, mimetype } = partOf(msg, 'documentMessage') ?? {}
  return names.test(fileName ?? '') || Boolean(types?.test(mimetype ?? ''))
}

/** By its name: phones call the type of spreadsheets what they like. */
export const isSheet = (msg: WaMessage): boolean => isDocument(msg, /\.xlsx?$/i)

export const isPdf = (msg: WaMessage): boolean => isDocument(msg, /\.pdf$/i, /^application\/pdf$/)

/** Whether a file calls itself something that can be read here. */
export const isReadable = (msg: WaMessage): boolean =>
  !partOf(msg, 'documentMessage') ||
  isSheet(msg) ||
  isDocument(msg, /\.(pdf|docx|jpe?g|png|mp4)$/i, /^application\/pdf$/)

/** Whether somebody says something aloud, also in a recording that he sends as a document. */
export const isRecording = (msg: WaMessage): boolean =>
  Boolean(partOf(msg, 'audioMessage')) || isDocument(msg, /\.(ogg|opus|mp3|m4a|wav|aac|flac)$/i, /^audio\//)

const hasContent = ({ message }: WaMessage): boolean =>
  Object.entries(layersOf(message).at(-1) ?? {}).some(([kind, part]) => part && !silent.has(kind))

const shown = ['imageMessage', 'videoMessage', 'documentMessage'] as const

/** Whether somebody has to look at a message before he can answer it. */
export const isShown = ({ message }: WaMessage): boolean =>
  layersOf(message).some(layer => shown.some(part => layer[part]))

/** Whether a message brings something to look at, beside its words. */
export const bringsFile = (msg: WaMessage): boolean => isShown(msg) && !isRecording(msg)

/** Whether somebody says something with a message: a reaction, an edit or a deletion comes as a message too. */
export const isSaid = hasContent

interface Quotation {
  /** The id of the quoted message. */
  stanzaId?: string | null
  quotedMessage?: Content | null
}

export function quotationIn({ message }: WaMessage): Quotation | undefined {
  for (const layer of layersOf(message)) {
    for (const part of Object.values(layer) as ({ contextInfo?: Quotation } | null)[]) {
      if (part?.contextInfo?.quotedMessage) return part.contextInfo
    }
  }
  return undefined
}

type Expiring = { contextInfo?: { expiration?: number | null } | null; ephemeralExpiration?: number | null } | null

/**
 * After how many seconds the chat's messages disappear, 0 for never: whatever is said tells it, and so does a change of
 * the setting. Other messages tell nothing.
 */
export function expirationOf(msg: WaMessage): number | undefined {
  for (const layer of layersOf(msg.message)) {
    for (const part of Object.values(layer) as Expiring[]) {
      const seconds = part?.contextInfo?.expiration ?? part?.ephemeralExpiration
      if (typeof seconds === 'number') return seconds
    }
  }
  return hasContent(msg) ? 0 : undefined
}
