import { randomBytes } from 'node:crypto'
import {
  extractMessageContent,
  generateWAMessageContent,
  getContentType,
  proto,
  type WAMediaUploadFunction,
  type WAMessageContent,
} from 'baileys'
import type { Message, Sendable } from './types.ts'

/** Writes a message the way phones do, which is not quite how the client on a computer does it. */
export async function writtenOnPhone(
  content: Sendable,
  upload: WAMediaUploadFunction,
  disappearing: boolean,
): Promise<WAMessageContent> {
  const message =
    'content' in content ? content.content : asPhonesWrap(await generateWAMessageContent(content, { upload }))
  return {
    ...(disappearing ? { ephemeralMessage: { message } } : message),
    messageContextInfo: { deviceListMetadata: {}, deviceListMetadataVersion: 2, messageSecret: randomBytes(32) },
  }
}

function asPhonesWrap(message: WAMessageContent): WAMessageContent {
  const { extendedTextMessage, documentMessage } = message
  if (extendedTextMessage && !extendedTextMessage.contextInfo) return { conversation: extendedTextMessage.text }
  if (documentMessage?.caption) return { documentWithCaptionMessage: { message } }
  return message
}

/** The content as it comes out at the other end: fields in the order of the wire, numbers and bytes in its types. */
export const transmitted = (content: WAMessageContent): WAMessageContent =>
  proto.Message.decode(proto.Message.encode(content).finish())

const kinds: Partial<Record<keyof proto.Message, Message['kind']>> = {
  conversation: 'text',
  extendedTextMessage: 'text',
  imageMessage: 'image',
  videoMessage: 'video',
  audioMessage: 'audio',
  documentMessage: 'document',
  stickerMessage: 'sticker',
  locationMessage: 'location',
  liveLocationMessage: 'location',
  contactMessage: 'contact',
  contactsArrayMessage: 'contact',
}

/** What a person sees of a message, but for its file. */
export function shown(
  content: WAMessageContent | undefined,
): Pick<Message, 'kind' | 'text' | 'caption' | 'fileName' | 'mimetype'> {
  const inner = extractMessageContent(content) ?? {}
  const contentType = getContentType(inner)
  const details = (contentType && inner[contentType]) as Partial<Record<'caption' | 'fileName' | 'mimetype', string>>
  return {
    kind: inner.audioMessage?.ptt ? 'voice' : ((contentType && kinds[contentType]) ?? 'other'),
    text: inner.conversation ?? inner.extendedTextMessage?.text ?? undefined,
    caption: details?.caption || undefined,
    fileName: details?.fileName || undefined,
    mimetype: details?.mimetype || undefined,
  }
}
