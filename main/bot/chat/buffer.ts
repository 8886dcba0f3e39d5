import type { BufferedMessage } from '../turn.ts'
import { ChatMap } from './chat-map.ts'

interface Chat {
  instanceId: string
  chatId: string
}

/** What each chat has written since its last turn, oldest first. */
const messageBufferPerChatId = new ChatMap<BufferedMessage[]>()

export function storeMessageInBuffer({
  instanceId,
  chatId,
  messageReceived,
}: Chat & { messageReceived: BufferedMessage }): void {
  const messages = messageBufferPerChatId.get(instanceId, chatId)
  if (messages) messages.push(messageReceived)
  else messageBufferPerChatId.set(instanceId, chatId, [messageReceived])
}

/** Whoever takes the messages answers them: nobody else gets them again. */
export function takeMessages({ instanceId, chatId }: Chat): BufferedMessage[] {
  const messages = messageBufferPerChatId.get(instanceId, chatId) ?? []
  messageBufferPerChatId.delete(instanceId, chatId)
  return messages
}

export const hasMessages = ({ instanceId, chatId }: Chat): boolean =>
  messageBufferPerChatId.get(instanceId, chatId) !== undefined

export const dropMessages = (instanceId: string): void => messageBufferPerChatId.deleteInstance(instanceId)
