import type { ChatAddress } from './buffer.ts'
import { ChatMap } from './chat-map.ts'

/** What the customer read last from the shop, whoever wrote it. */
const latestWords = new ChatMap<string>()

export const rememberWords = (instanceId: string, chatId: string, text: string): void =>
  latestWords.set(instanceId, chatId, text)

export const latestWordsIn = (instanceId: string, chatId: string): string => latestWords.get(instanceId, chatId) ?? ''

const MOST_LETTERS = 4000

/** What customers have read from the shop without having asked, until their chat's model is told. */
const activeChatsHistory = new ChatMap<string>()

/** Adds what the shop has written of its own accord to the history that the chat's model gets next. */
export function registerMessageOnHistory({ instanceId, chatId, message }: ChatAddress & { message: string }): void {
  const earlier = activeChatsHistory.get(instanceId, chatId)
  const all = earlier ? `${earlier}\n\n${message}` : message
  activeChatsHistory.set(instanceId, chatId, all.slice(-MOST_LETTERS))
}

/** Whoever takes the history tells the model: nobody else gets it again. */
export function takeHistory({ instanceId, chatId }: ChatAddress): string | undefined {
  const history = activeChatsHistory.get(instanceId, chatId)
  activeChatsHistory.delete(instanceId, chatId)
  return history
}

export const forgetHistory = (instanceId: string): void => activeChatsHistory.deleteInstance(instanceId)
