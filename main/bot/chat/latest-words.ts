import * as v from 'valibot'
import { SECOND_MS } from '../../../shared/units.ts'
import { ChatJournal } from './chat-journal.ts'
import type { ChatAddress } from './chat-map.ts'
import { dropHistory, forgetHistory } from './history.ts'

/** Stands there for a picture, a recording or another file. */
export const A_FILE = '📎'

/** What one side of a chat has said, in one line. */
interface Said {
  by: 'customer' | 'shop'
  words: string
  /** Of the shop's own accord, such as an offer. */
  isUnasked?: boolean
  /** Before the application started, or so long ago that the chat's model has forgotten it. */
  isEarlier?: boolean
}

const saidForm = v.array(
  v.object({ by: v.picklist(['customer', 'shop']), words: v.string(), isUnasked: v.optional(v.boolean()) }),
)

/** An order takes as many, with its address, its payment and the answers. */
const MOST_MESSAGES = 24
const MOST_LETTERS = 300
const MOST_CHATS = 1000

const latest = new ChatJournal<Said[]>(
  'latest-words',
  stored => (v.is(saidForm, stored) ? stored.map(said => ({ ...said, isEarlier: true })) : undefined),
  {
    mostChats: MOST_CHATS,
    merge: (hidden, numbered) => [...hidden, ...numbered].slice(-MOST_MESSAGES),
    patienceMs: 10 * SECOND_MS,
  },
)

/** What was said last in a chat, oldest first, for a person who is to go on there. */
export const latestWords = (chat: ChatAddress): Said[] => latest.get(chat) ?? []

/** What the customer has read last from the shop. */
export const lastRead = (chat: ChatAddress): string =>
  latestWords(chat).findLast(({ by }) => by === 'shop')?.words ?? ''

/** Whether the customer has shown something just before what he says now: "quanto fica?" may be about that. */
export function hasJustShown(chat: ChatAddress): boolean {
  const said = latestWords(chat).filter(({ by }) => by === 'customer')
  // What is to be seen there may stand behind it.
  return said.slice(-3, -1).some(({ words }) => words.startsWith(A_FILE))
}

/** As much of a message as tells what it is about. */
export const inOneLine = (text: string): string => text.slice(0, MOST_LETTERS).replace(/\s+/g, ' ').trim()

/** Whether the customer has said nothing since he read this. */
export function isUnanswered(chat: ChatAddress, text: string): boolean {
  const said = latestWords(chat)
  const place = said.findLastIndex(({ words }) => words.includes(inOneLine(text)))
  return place >= 0 && said.slice(place).every(({ by }) => by === 'shop')
}

/**
 * Passwords never come here. What `goesOn` is the next sentence of the same answer, and joins the one before. Of what the shop
 * says `unasked` the last two stay: weeks of offers would leave no room for what the customer wants.
 */
export function rememberWords(chat: ChatAddress, by: Said['by'], text: string, how?: 'goesOn' | 'unasked'): void {
  const words = inOneLine(text)
  if (!words) return
  const said = latestWords(chat)
  const last = said.at(-1)
  if (how === 'goesOn' && last?.by === by && last.words.length + words.length < MOST_LETTERS) last.words += ` ${words}`
  else {
    const isUnasked = how === 'unasked' || undefined
    if (isUnasked && last?.isUnasked && said.at(-2)?.isUnasked) said.splice(-2, 1)
    said.push({ by, words, isUnasked })
  }
  if (said.length > MOST_MESSAGES) said.shift()
  latest.set(chat, said)
}

/** The chat's model begins anew. What it was still to be told is among this. */
export function modelForgets(chat: ChatAddress): void {
  for (const said of latestWords(chat)) said.isEarlier = true
  dropHistory(chat)
}

/** What the chat's model has forgotten. Whoever takes it tells the model: nobody else gets it again. */
export function takeEarlierWords(chat: ChatAddress): Said[] {
  const earlier = latestWords(chat).filter(({ isEarlier }) => isEarlier)
  for (const said of earlier) said.isEarlier = false
  return earlier
}

/** Nobody knows any longer what an account's chats have said. */
export function forgetWords(instanceId: string): void {
  forgetHistory(instanceId)
  for (const [chatId] of latest.entries(instanceId)) latest.delete({ instanceId, chatId })
}
