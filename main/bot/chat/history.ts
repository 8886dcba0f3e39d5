import { type ChatAddress, ChatMap } from './chat-map.ts'

const MOST_LETTERS = 4000

/** What has been said without the chat's model, until it is told: first the customer's words, then the shop's. */
interface Unheard {
  said: string
  answer: string
}

const activeChatsHistory = new ChatMap<Unheard>()

function register(chat: ChatAddress, by: keyof Unheard, message: string): void {
  const unheard = activeChatsHistory.get(chat) ?? { said: '', answer: '' }
  const all = unheard[by] ? `${unheard[by]}\n\n${message}` : message
  activeChatsHistory.set(chat, { ...unheard, [by]: all.slice(-MOST_LETTERS) })
}

/** Adds what the shop has written of its own accord to the history that the chat's model gets next. */
export const registerMessageOnHistory = ({ message, ...chat }: ChatAddress & { message: string }): void =>
  register(chat, 'answer', message)

/** Adds what the customer has told somebody else, who is about to answer it. */
export const registerWordsOnHistory = (chat: ChatAddress, words: string): void => register(chat, 'said', words)

/** Whoever takes the history tells the model: nobody else gets it again. */
export function takeHistory(chat: ChatAddress): Unheard | undefined {
  const history = activeChatsHistory.get(chat)
  if (!history?.answer) return undefined
  activeChatsHistory.delete(chat)
  return history
}

export const forgetHistory = (instanceId: string): void => activeChatsHistory.deleteInstance(instanceId)
