import { type ChatAddress, ChatMap } from './chat-map.ts'

/** What one side of a chat has said, in one line. */
interface Said {
  by: 'customer' | 'shop'
  words: string
}

const MOST_MESSAGES = 8
const MOST_LETTERS = 300
const MOST_CHATS = 1000

const latest = new ChatMap<Said[]>(MOST_CHATS)

/** What was said last in a chat, oldest first, for a person who is to go on there. */
export const latestWords = (chat: ChatAddress): Said[] => latest.get(chat) ?? []

/** As much of a message as tells what it is about. */
export const inOneLine = (text: string): string => text.slice(0, MOST_LETTERS).replace(/\s+/g, ' ').trim()

/** Passwords never come here. */
export function rememberWords(chat: ChatAddress, by: Said['by'], text: string): void {
  const words = inOneLine(text)
  if (words) latest.set(chat, [...latestWords(chat).slice(1 - MOST_MESSAGES), { by, words }])
}
