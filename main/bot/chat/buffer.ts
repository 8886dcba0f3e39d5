import type { WaMessage } from '../../../shared/whatsapp.ts'
import type { BufferedMessage } from '../turn.ts'
import { type ChatAddress, WorkMap } from './chat-map.ts'

/** A customer's message that waits for the chat's turn, and what it says. */
export interface Waiting {
  msg: WaMessage
  content: BufferedMessage
}

/** What each chat has written since its last turn, oldest first. */
const messageBufferPerChatId = new WorkMap<Waiting[]>()

/** Nobody writes as much before an answer; without an end, one customer could take all memory. */
const MOST_MESSAGES = 500
const MOST_LETTERS = 200_000

export const wordsOf = ({ content }: Waiting): string => (typeof content === 'string' ? content : content.textContent)

const isFull = (messages: Waiting[]): boolean =>
  messages.length >= MOST_MESSAGES ||
  messages.reduce((letters, message) => letters + wordsOf(message).length, 0) >= MOST_LETTERS

export function storeMessageInBuffer(chat: ChatAddress, waiting: Waiting): void {
  const messages = messageBufferPerChatId.get(chat) ?? []
  if (isFull(messages)) {
    console.warn(`⚠️ A conversa ${chat.chatId} escreve sem parar: mensagem ignorada`)
    return
  }
  messages.push(waiting)
  messageBufferPerChatId.set(chat, messages)
}

/** Whoever takes the messages answers them: nobody else gets them again. */
export function takeMessages(chat: ChatAddress): Waiting[] {
  const messages = messageBufferPerChatId.get(chat) ?? []
  messageBufferPerChatId.delete(chat)
  return messages
}

/** The same for all chats of an account. */
export function takeAllMessages(instanceId: string): [chatId: string, messages: Waiting[]][] {
  const chats = messageBufferPerChatId.entries(instanceId)
  messageBufferPerChatId.deleteInstance(instanceId)
  return chats
}

export const hasMessages = (chat: ChatAddress): boolean => messageBufferPerChatId.has(chat)
