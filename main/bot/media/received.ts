import type { WaMessage } from '../../../shared/whatsapp.ts'
import { getTextFromMessage, isShown, partOf, quotationIn } from './content.ts'
import { sayingOf } from './sayings.ts'

/** What the message says that somebody answers by quoting it. */
export function quotedIn(msg: WaMessage): string | undefined {
  const quoted = quotedBy(msg)
  return quoted && (getTextFromMessage(quoted) || captionOf(quoted) || sayingOf(quoted) || undefined)
}

/** What a phone shows of the page that a message links to, or of the advertisement that has led to it. */
export function pageShownIn(msg: WaMessage): string | undefined {
  const { title, description, contextInfo } = partOf(msg, 'extendedTextMessage') ?? {}
  const { title: offer, body } = contextInfo?.externalAdReply ?? {}
  return [offer, body, title, description].filter(Boolean).join(', ') || undefined
}

/** The message that another one answers by quoting it. Its file can be fetched again. */
export function quotedBy(msg: WaMessage): WaMessage | undefined {
  const { quotedMessage, stanzaId } = quotationIn(msg) ?? {}
  return quotedMessage ? { key: { id: stanzaId }, message: quotedMessage } : undefined
}

/** What was typed, also with a file, or chosen. */
export const typedIn = (msg: WaMessage): string =>
  isShown(msg) ? captionOf(msg) : (getTextFromMessage(msg) ?? sayingOf(msg))

/** What the customer wrote with a file. */
function captionOf(msg: WaMessage): string {
  const record = partOf(msg, 'imageMessage') ?? partOf(msg, 'videoMessage') ?? partOf(msg, 'documentMessage')
  return record?.caption ?? ''
}
