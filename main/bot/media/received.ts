import type { WaMessage } from '../../../shared/whatsapp.ts'
import { getTextFromMessage, partOf, quotationIn } from './content.ts'

/** What was typed, also with a file. */
export const typedIn = (msg: WaMessage): string => getTextFromMessage(msg) || captionOf(msg)

/** What the message says that somebody answers by quoting it. */
export function quotedIn(msg: WaMessage): string | undefined {
  const { quotedMessage } = quotationIn(msg) ?? {}
  return quotedMessage ? typedIn({ key: {}, message: quotedMessage }) || undefined : undefined
}

function captionOf(msg: WaMessage): string {
  const record = partOf(msg, 'imageMessage') ?? partOf(msg, 'videoMessage') ?? partOf(msg, 'documentMessage')
  return record?.caption ?? ''
}
