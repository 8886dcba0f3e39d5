import * as v from 'valibot'
import { SECOND_MS } from '../../../shared/units.ts'
import { ChatJournal } from './chat-journal.ts'
import type { ChatAddress } from './chat-map.ts'

/** What one side of a chat has said, in one line. */
interface Said {
  by: 'customer' | 'shop'
  words: string
  /** Before the application started, or so long ago that the chat's model has forgotten it. */
  isEarlier?: boolean
}

const saidForm = v.array(v.object({ by: v.picklist(['customer', 'shop']), words: v.string() }))

const MOST_MESSAGES = 12
const MOST_LETTERS = 300
const MOST_CHATS = 1000

const latest = new ChatJournal<Said[]>(
  'latest-words',
  stored => (v.is(saidForm, stored) ? stored.map(({ by, words }) => ({ by, words, isEarlier: true })) : undefined),
  {
    mostChats: MOST_CHATS,
    merge: (hidden, numbered) => [...hidden, ...numbered].slice(-MOST_MESSAGES),
    patienceMs: 10 * SECOND_MS,
  },
)

/** What was said last in a chat, oldest first, for a person who is to go on there. */
export const latestWords = (chat: ChatAddress): Said[] => latest.get(chat) ?? []

/** As much of a message as tells what it is about. */
export const inOneLine = (text: string): string => text.slice(0, MOST_LETTERS).replace(/\s+/g, ' ').trim()

/** Passwords never come here. What `goesOn` is the next sentence of the same answer, and takes no place of its own. */
export function rememberWords(chat: ChatAddress, by: Said['by'], text: string, goesOn = false): void {
  const words = inOneLine(text)
  if (!words) return
  const said = latestWords(chat)
  const latestOne = said.at(-1)
  if (goesOn && latestOne && latestOne.words.length + words.length < MOST_LETTERS) latestOne.words += ` ${words}`
  else said.push({ by, words })
  if (said.length > MOST_MESSAGES) said.shift()
  latest.set(chat, said)
}

/** The chat's model begins anew. */
export function modelForgets(chat: ChatAddress): void {
  for (const said of latestWords(chat)) said.isEarlier = true
}

/** What the chat's model has forgotten. Whoever takes it tells the model: nobody else gets it again. */
export function takeEarlierWords(chat: ChatAddress): Said[] {
  const earlier = latestWords(chat).filter(({ isEarlier }) => isEarlier)
  for (const said of earlier) said.isEarlier = false
  return earlier
}

export function forgetWords(instanceId: string): void {
  for (const [chatId] of latest.entries(instanceId)) latest.delete({ instanceId, chatId })
}
