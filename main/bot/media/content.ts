import type { WaMessage } from '../../../shared/whatsapp.ts'

type Content = NonNullable<WaMessage['message']>

/** A message's content, and what its wrappers hold: WhatsApp wraps what disappears, and documents with a caption. */
function layersOf(message: WaMessage['message']): Content[] {
  const layers: Content[] = []
  let layer = message
  while (layer) {
    layers.push(layer)
    layer = (layer.ephemeralMessage ?? layer.documentWithCaptionMessage)?.message
  }
  return layers
}

/** The part of a message with this name, wherever it stands. */
export function partOf<Part extends keyof Content>({ message }: WaMessage, part: Part): Content[Part] {
  return layersOf(message).find(layer => layer[part])?.[part]
}

/** What was typed: a text, or the caption that came with a document. */
export function getTextFromMessage({ message }: WaMessage): string | undefined {
  const layers = layersOf(message)
  const texts = layers.flatMap(layer => [layer.conversation, layer.extendedTextMessage?.text])
  const captions = layers.map(layer => layer.documentWithCaptionMessage?.message?.documentMessage?.caption)
  return [...texts, ...captions].find(Boolean) ?? undefined
}

/** By its name: phones call the type of spreadsheets what they like. */
export const isSheet = (msg: WaMessage): boolean => /\.xlsx?$/i.test(partOf(msg, 'documentMessage')?.fileName ?? '')

const parts = [
  'conversation',
  'extendedTextMessage',
  'imageMessage',
  'videoMessage',
  'audioMessage',
  'documentMessage',
  'stickerMessage',
  'locationMessage',
  'liveLocationMessage',
  'contactMessage',
  'contactsArrayMessage',
] as const

const hasContent = (msg: WaMessage): boolean => parts.some(part => partOf(msg, part))

const shown = ['imageMessage', 'videoMessage', 'documentMessage', 'locationMessage', 'liveLocationMessage'] as const

/** Whether somebody has to look at a message before he can answer it. */
export const isShown = (msg: WaMessage): boolean => shown.some(part => partOf(msg, part))

/** Whether somebody says something with a message: a reaction, an edit or a deletion comes as a message too. */
export const isSaid = (msg: WaMessage): boolean => Boolean(msg.key.isViewOnce) || hasContent(msg)

type Quoting = { contextInfo?: { quotedMessage?: Content | null } | null } | null

export function quotedMessageOf({ message }: WaMessage): Content | undefined {
  const records = layersOf(message).flatMap(layer => Object.values(layer) as Quoting[])
  return records.map(record => record?.contextInfo?.quotedMessage).find(Boolean) ?? undefined
}

type Expiring = { contextInfo?: { expiration?: number | null } | null; ephemeralExpiration?: number | null } | null

/**
 * After how many seconds the chat's messages disappear, 0 for never: whatever is said tells it, and so does a change of
 * the setting. Other messages tell nothing.
 */
export function expirationOf(msg: WaMessage): number | undefined {
  const records = layersOf(msg.message).flatMap(layer => Object.values(layer) as Expiring[])
  const seconds = records.map(record => record?.contextInfo?.expiration ?? record?.ephemeralExpiration)
  return seconds.find(value => typeof value === 'number') ?? (hasContent(msg) ? 0 : undefined)
}
