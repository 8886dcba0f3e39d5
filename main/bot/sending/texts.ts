import type { WaSession } from '../../../shared/whatsapp.ts'
import { delay } from '../../timing.ts'
import { hasExcludedNumbersByIntervention, openLine, renewed } from '../chat/index.ts'
import { convertMarkdownLinks, splitMessages } from '../util/index.ts'
import { rememberSent } from './message-ids.ts'

const PAUSE_PER_CHARACTER_MS = 50
const LONGEST_PAUSE_MS = 2000
const LINE_CHECK_MS = 1000

interface Recipient {
  chatId: string
  sock: WaSession
  instanceId: string
  /** The chats that were answered within a day; where they are given, nothing goes to one that a person looks after. */
  activeChatId?: Set<string>
}

/**
 * Types and sends a text; a line that breaks holds it up, but does not cost the customer the text. False when it was
 * held back because a person looks after the chat.
 */
export async function sendMessage(order: Recipient & { messageToSend: string }): Promise<boolean> {
  const { chatId, sock, instanceId, activeChatId, messageToSend } = order
  const text = messageToSend.trim()
  if (!text) return true
  const session = await openLine(instanceId)
  if (hasExcludedNumbersByIntervention(chatId) && activeChatId?.has(chatId)) {
    console.log(`🙋 A conversa ${chatId} está com uma pessoa: nada é enviado`)
    return false
  }
  if (renewed(sock, instanceId) !== session) throw new Error('Outra conta foi conectada desde a mensagem do cliente')
  try {
    await session.sendPresenceUpdate('composing', chatId)
    await delay(Math.min(messageToSend.length * PAUSE_PER_CHARACTER_MS, LONGEST_PAUSE_MS))
    const sent = await session.sendMessage(chatId, { text })
    rememberSent(sent?.key?.id)
    return true
  } catch (error) {
    if (session.isConnected()) throw error
    await delay(LINE_CHECK_MS)
    return sendMessage(order)
  }
}

/** Sends an answer sentence by sentence. */
export async function sendSplitMessages({ answer, ...recipient }: Recipient & { answer: string }): Promise<void> {
  console.log(`💬 Enviando a resposta em partes para ${recipient.chatId}`)
  for (const messageToSend of splitMessages(convertMarkdownLinks(answer))) {
    await sendMessage({ ...recipient, messageToSend })
  }
}
