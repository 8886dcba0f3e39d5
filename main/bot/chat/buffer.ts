import type { WaMessage } from '../../../shared/whatsapp.ts'
import type { BufferedMessage } from '../turn.ts'
import { ChatMap } from './chat-map.ts'

/** A customer's message that waits for the chat's turn, and what it says. */
export interface Waiting {
  msg: WaMessage
  content: BufferedMessage
}

/** Which chat of which account. */
export interface ChatAddress {
  instanceId: string
  chatId: string
}

/** What each chat has written since its last turn, oldest first. */
const messageBufferPerChatId = new ChatMap<Waiting[]>()

export function storeMessageInBuffer({ instanceId, chatId }: ChatAddress, waiting: Waiting): void {
  const messages = messageBufferPerChatId.get(instanceId, chatId)
  if (messages) messages.push(waiting)
  else messageBufferPerChatId.set(instanceId, chatId, [waiting])
}

/** Whoever takes the messages answers them: nobody else gets them again. */
export function takeMessages({ instanceId, chatId }: ChatAddress): Waiting[] {
  const messages = messageBufferPerChatId.get(instanceId, chatId) ?? []
  messageBufferPerChatId.delete(instanceId, chatId)
  return messages
}

export const hasMessages = ({ instanceId, chatId }: ChatAddress): boolean =>
  messageBufferPerChatId.has(instanceId, chatId)
