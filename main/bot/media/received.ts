import type { AiEngine } from '../../../shared/settings.ts'
import type { WaMessage } from '../../../shared/whatsapp.ts'
import type { ReceivedFile } from '../llm/index.ts'
import { getTextFromMessage, isShown, partOf, quotedMessageOf } from './content.ts'
import { download } from './download.ts'

/** What a received message says. */
export interface MessageTypeResult {
  category: 'text' | 'image' | 'audio' | 'video' | 'document'
  /** What is left for the chat's turn: its text, the words of a voice note, or the description of a picture. */
  textContent: string
  /** What the customer is told at once: the answer that reading a file has given, or that it could not be read. */
  responseAI?: string | null
  /** What such a file says, for the questions that follow. */
  fileText?: string
  /** Nobody has read the file yet: somebody of the staff is to do it. */
  isForStaff?: boolean
}

/** A message that a chat's engine is to read. */
export interface Received {
  msg: WaMessage
  /** The account's engine when the message arrived. */
  aiSelected: AiEngine
  instanceId: string
  chatId: string
}

/** A message's file with all that an engine is told about it. */
export async function fileOf({ msg, instanceId, chatId }: Received): Promise<ReceivedFile> {
  return { content: await download(msg), caption: captionOf(msg), instanceId, chatId }
}

/** What the message says that somebody answers by quoting it. */
export function quotedIn(msg: WaMessage): string | undefined {
  const message = quotedMessageOf(msg)
  const quoted = message && { ...msg, message }
  return quoted && (getTextFromMessage(quoted) || captionOf(quoted) || undefined)
}

/** What was typed, also with a file. */
export const typedIn = (msg: WaMessage): string => (isShown(msg) ? captionOf(msg) : (getTextFromMessage(msg) ?? ''))

/** What the customer wrote with a file. */
export function captionOf(msg: WaMessage): string {
  const record = partOf(msg, 'imageMessage') ?? partOf(msg, 'videoMessage') ?? partOf(msg, 'documentMessage')
  return record?.caption ?? ''
}
