import type { WaMessage } from '../../../shared/whatsapp.ts'

type Content = NonNullable<WaMessage['message']>

/** A message's content, and what its wrappers hold: WhatsApp wraps what disappears, and documents with a caption. */
function layersOf({ message }: WaMessage): Content[] {
  const layers: Content[] = []
  let layer = message
  while (layer) {
    layers.push(layer)
    layer = (layer.ephemeralMessage ?? layer.documentWithCaptionMessage)?.message
  }
  return layers
}

/** The part of a message with this name, wherever it stands. */
export const partOf = <Kind extends keyof Content>(msg: WaMessage, kind: Kind): Content[Kind] =>
  layersOf(msg).find(layer => layer[kind])?.[kind]

/** What was typed, also with a file. */
export function getTextFromMessage(msg: WaMessage): string {
  const texts = layersOf(msg).flatMap(layer => [
    layer.conversation,
    layer.extendedTextMessage?.text,
    layer.imageMessage?.caption,
    layer.videoMessage?.caption,
    layer.documentMessage?.caption,
  ])
  return texts.find(Boolean) ?? ''
}

/** With these nobody says anything: they stand beside a content, announce or repeat one, or change an earlier message. */
const silent = new Set<string>([
  'messageContextInfo',
  'senderKeyDistributionMessage',
  'albumMessage',
  'associatedChildMessage',
  'reactionMessage',
  'encReactionMessage',
  'editedMessage',
  'secretEncryptedMessage',
  'pinInChatMessage',
  'keepInChatMessage',
  'protocolMessage',
] satisfies (keyof Content)[])

/** Whether somebody says something with a message: a reaction, an edit or a deletion comes as a message too. */
export const isSaid = (msg: WaMessage): boolean =>
  Object.entries(layersOf(msg).at(-1) ?? {}).some(([kind, part]) => part && !silent.has(kind))

interface Part {
  contextInfo?: { stanzaId?: string | null; quotedMessage?: Content | null; expiration?: number | null } | null
  ephemeralExpiration?: number | null
}

const partsOf = (msg: WaMessage): (Part | null)[] => layersOf(msg).flatMap(layer => Object.values(layer))

/** What somebody answers by quoting it, with the id of that message. */
export const quotationIn = (msg: WaMessage): Part['contextInfo'] =>
  partsOf(msg).find(part => part?.contextInfo?.quotedMessage)?.contextInfo

/** The words that somebody answers by quoting them. */
export const quotedIn = (msg: WaMessage): string =>
  getTextFromMessage({ key: {}, message: quotationIn(msg)?.quotedMessage })

/**
 * After how many seconds the chat's messages disappear, 0 for never: whatever is said tells it, and so does a change of
 * the setting. Other messages tell nothing.
 */
export function expirationOf(msg: WaMessage): number | undefined {
  const seconds = partsOf(msg).map(part => part?.contextInfo?.expiration ?? part?.ephemeralExpiration)
  return seconds.find(value => typeof value === 'number') ?? (isSaid(msg) ? 0 : undefined)
}
