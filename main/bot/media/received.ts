import type { AiEngine } from '../../../shared/settings.ts'
import type { WaMessage } from '../../../shared/whatsapp.ts'
import type { ReceivedFile } from '../llm/index.ts'
import { getTextFromMessage, partOf, quotedMessageOf } from './content.ts'
import { download } from './download.ts'

/** A message that a chat's engine is to read. */
export interface Received {
  msg: WaMessage
  /** The instance's engine when the message arrived. */
  aiSelected: AiEngine
  instanceId: string
  chatId: string
}

/** A message's file with all that an engine is told about it. */
export async function fileOf({ msg, instanceId, chatId }: Received): Promise<ReceivedFile> {
  return { content: await download(msg), messageId: msg.key.id, caption: captionOf(msg), instanceId, chatId }
}

/** What the message says that somebody answers by quoting it. */
export function quotedIn(msg: WaMessage): string | undefined {
  const message = quotedMessageOf(msg)
  const quoted = message && { ...msg, message }
  return quoted && (getTextFromMessage(quoted) || captionOf(quoted) || undefined)
}

/** What the customer wrote with a file. */
export function captionOf(msg: WaMessage): string {
  const record = partOf(msg, 'imageMessage') ?? partOf(msg, 'videoMessage') ?? partOf(msg, 'documentMessage')
  return record?.caption ?? ''
}
