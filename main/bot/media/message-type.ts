import { apologyFor, engineNamed } from '../llm/index.ts'
import { getTextFromMessage, partOf } from './content.ts'
import { processDocumentMessage } from './documents.ts'
import { whenThereIsRoom } from './download.ts'
import { generateImageResponse, processVideoMessage } from './pictures.ts'
import { captionOf, type MessageTypeResult, type Received } from './received.ts'
import { fileNote, onlyOnPhone } from './texts.ts'
import { readVoiceNote } from './voice-notes.ts'

type Reader = (received: Received) => Promise<MessageTypeResult | undefined>

/** Who reads which part of a message; the first that is there counts. */
const readers = {
  audioMessage: readVoiceNote,
  imageMessage: generateImageResponse,
  videoMessage: processVideoMessage,
  documentMessage: processDocumentMessage,
} satisfies Record<string, Reader>

type Part = keyof typeof readers

const parts = Object.keys(readers) as Part[]

/** What a received message says. Nothing comes of a file that has no message id. */
export async function processMessageType(received: Received): Promise<MessageTypeResult | undefined> {
  const { msg } = received
  if (msg.key.isViewOnce) return { category: 'text', textContent: '', responseAI: onlyOnPhone }
  const part = parts.find(part => partOf(msg, part))
  if (part && !msg.key.id) {
    console.log('📎 Arquivo sem id de mensagem, ignorado')
    return undefined
  }
  const result = part && (await whenThereIsRoom(msg, () => readFile(received, part)))
  return result ?? { category: 'text', textContent: getTextFromMessage(msg) ?? '' }
}

/** A file that cannot be read is apologised for; what the customer wrote with it is answered all the same. */
async function readFile(received: Received, part: Part): Promise<MessageTypeResult | undefined> {
  try {
    const result = await readers[part](received)
    console.log(`📎 Conversa ${received.chatId}, ${part}:`, result?.responseAI || result?.textContent)
    if (result?.responseAI) remember(received, result.responseAI, result.fileText)
    return result
  } catch (error) {
    const responseAI = apologyFor(received.instanceId, error, part === 'audioMessage' ? 'voiceNote' : 'file')
    return { category: 'text', textContent: captionOf(received.msg), responseAI }
  }
}

/** The customer's next message may be about the file. */
function remember({ msg, aiSelected, chatId, instanceId }: Received, answer: string, fileText?: string): void {
  const said = fileNote(captionOf(msg), fileText)
  engineNamed(aiSelected)?.rememberExchange?.({ said, answer, chatId, instanceId })
}
