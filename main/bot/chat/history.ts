import { type ChatAddress, ChatMap } from './chat-map.ts'

const MOST_LETTERS = 4000

/** What customers have read from the shop without having asked, until their chat's model is told. */
const activeChatsHistory = new ChatMap<string>()

/** Adds what the shop has written of its own accord to the history that the chat's model gets next. */
export function registerMessageOnHistory({ message, ...chat }: ChatAddress & { message: string }): void {
  const earlier = activeChatsHistory.get(chat)
  const all = earlier ? `${earlier}\n\n${message}` : message
  activeChatsHistory.set(chat, all.slice(-MOST_LETTERS))
}

/** Whoever takes the history tells the model: nobody else gets it again. */
export function takeHistory(chat: ChatAddress): string | undefined {
  const history = activeChatsHistory.get(chat)
  activeChatsHistory.delete(chat)
  return history
}

export const forgetHistory = (instanceId: string): void => activeChatsHistory.deleteInstance(instanceId)
