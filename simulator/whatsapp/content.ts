import { randomBytes } from 'node:crypto'
import {
  generateWAMessageContent,
  getContentType,
  type proto,
  type WAMediaUploadFunction,
  type WAMessageContent,
} from 'baileys'
import type { Message, Sendable } from './types.ts'

/**
 * Writes a message the way phones do, which is not quite how the client on a computer does it. It disappears after
 * `expiration` seconds and answers the message in the `quotation`.
 */
export async function writtenOnPhone(
  content: Sendable,
  upload: WAMediaUploadFunction,
  expiration?: number,
  quotation?: Pick<proto.IContextInfo, 'stanzaId' | 'quotedMessage'>,
): Promise<WAMessageContent> {
  const written = 'content' in content ? content.content : await generateWAMessageContent(content, { upload })
  const message = expiration || quotation ? inContext(written, { ...quotation, expiration }) : written
  return {
    ...('content' in content ? message : asPhonesWrap(message)),
    messageContextInfo: { deviceListMetadata: {}, deviceListMetadataVersion: 2, messageSecret: randomBytes(32) },
  }
}

function inContext(content: WAMessageContent, contextInfo: proto.IContextInfo): WAMessageContent {
  const kind = getContentType(content)!
  const part = content[kind] as { contextInfo?: proto.IContextInfo } | string
  if (typeof part === 'string') return inContext({ extendedTextMessage: { text: part } }, contextInfo)
  return { ...content, [kind]: { ...part, contextInfo: { ...part.contextInfo, ...contextInfo } } }
}

function asPhonesWrap(message: WAMessageContent): WAMessageContent {
  const { extendedTextMessage, documentMessage } = message
  if (extendedTextMessage && !extendedTextMessage.contextInfo) return { conversation: extendedTextMessage.text }
  if (documentMessage?.caption) return { documentWithCaptionMessage: { message } }
  return message
}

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
  orderMessage: 'order',
  pollCreationMessage: 'poll',
  pollCreationMessageV3: 'poll',
  productMessage: 'product',
}

/** What phones show of contents that are neither a text nor a file. */
function summaryOf(content: WAMessageContent): string | null | undefined {
  const { contactMessage, contactsArrayMessage, orderMessage, productMessage } = content
  const poll = content.pollCreationMessage ?? content.pollCreationMessageV3
  if (poll) return [poll.name, ...poll.options!.map(({ optionName }) => `○ ${optionName}`)].join('\n')
  if (orderMessage) return `${orderMessage.itemCount} itens`
  return (contactMessage ?? contactsArrayMessage)?.displayName ?? productMessage?.product?.title
}

/** What a person sees of a message, but for its file. */
export function shown(inner: WAMessageContent = {}): Omit<Message, 'id' | 'at' | 'from'> {
  const contentType = getContentType(inner)
  const details = (contentType && inner[contentType]) as Partial<Record<'caption' | 'fileName' | 'mimetype', string>>
  return {
    kind: inner.audioMessage?.ptt ? 'voice' : ((contentType && kinds[contentType]) ?? 'other'),
    text: inner.conversation ?? inner.extendedTextMessage?.text ?? undefined,
    caption: details?.caption || summaryOf(inner) || undefined,
    fileName: details?.fileName || undefined,
    mimetype: details?.mimetype || undefined,
  }
}
