import type { MessageTypeResult } from '../turn.ts'
import { getTextFromMessage, partOf } from './content.ts'
import { processDocumentMessage } from './documents.ts'
import { isLarge } from './download.ts'
import { oneByOne } from './one-by-one.ts'
import { generateImageResponse, processVideoMessage } from './pictures.ts'
import type { Received } from './received.ts'
import { readVoiceNote } from './voice-notes.ts'

type Reader = (received: Received) => Promise<MessageTypeResult | undefined>

/** Who reads which part of a message; the first that is there counts. */
const readers = {
  audioMessage: readVoiceNote,
  imageMessage: generateImageResponse,
  videoMessage: processVideoMessage,
  documentMessage: processDocumentMessage,
} satisfies Record<string, Reader>

const parts = Object.keys(readers) as (keyof typeof readers)[]

const inTurn = oneByOne()

/** What a received message says. Nothing comes of a file that has no message id. */
export async function processMessageType(received: Received): Promise<MessageTypeResult | undefined> {
  const { msg } = received
  const part = parts.find(part => partOf(msg, part))
  if (part && !msg.key.id) {
    console.log('📎 Arquivo sem id de mensagem, ignorado')
    return undefined
  }
  const read = async () => part && readers[part](received)
  const result = isLarge(msg) ? await inTurn(read) : await read()
  return result ?? { category: 'text', textContent: getTextFromMessage(msg) ?? '' }
}
