import { type ChatAddress, ChatMap } from './chat-map.ts'

const MOST_LETTERS = 4000

/** What has been said without the chat's model: first the customer's words, then the shop's. */
interface Exchange {
  said: string
  answer: string
}

/** Until the model is told, oldest first. */
const activeChatsHistory = new ChatMap<Exchange[]>()

function register(chat: ChatAddress, by: keyof Exchange, message: string): void {
  const history = activeChatsHistory.get(chat) ?? []
  const latest = history.at(-1)
  const isNext = !latest || (by === 'said' && latest.answer !== '')
  const exchange = isNext ? { said: '', answer: '' } : latest
  const all = exchange[by] ? `${exchange[by]}\n\n${message}` : message
  const before = isNext ? history : history.slice(0, -1)
  activeChatsHistory.set(chat, latestOf([...before, { ...exchange, [by]: all.slice(-MOST_LETTERS) }]))
}

/** As many as there is room for, the last one always. */
function latestOf(history: Exchange[]): Exchange[] {
  const letters = history.reduce((sum, { said, answer }) => sum + said.length + answer.length, 0)
  return letters > 2 * MOST_LETTERS ? latestOf(history.slice(1)) : history
}

/** Adds what the shop has written of its own accord to the history that the chat's model gets next. */
export const registerMessageOnHistory = ({ message, ...chat }: ChatAddress & { message: string }): void =>
  register(chat, 'answer', message)

/** Adds what the customer has told somebody else, who is about to answer it. */
export const registerWordsOnHistory = (chat: ChatAddress, words: string): void => register(chat, 'said', words)

/** Whoever takes the history tells the model: nobody else gets it again. What has no answer yet waits for that. */
export function takeHistory(chat: ChatAddress): Exchange[] {
  const history = activeChatsHistory.get(chat) ?? []
  const told = history.filter(({ answer }) => answer)
  if (told.length === 0) return []
  if (told.length < history.length) activeChatsHistory.set(chat, history.slice(-1))
  else activeChatsHistory.delete(chat)
  return told
}

export const dropHistory = (chat: ChatAddress): void => activeChatsHistory.delete(chat)

export const forgetHistory = (instanceId: string): void => activeChatsHistory.deleteInstance(instanceId)
