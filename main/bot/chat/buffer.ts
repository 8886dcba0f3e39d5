import type { WaMessage } from '../../../shared/whatsapp.ts'
import { type ChatAddress, ChatMap } from './chat-map.ts'

/** A customer's message and its words. */
export interface Heard {
  msg: WaMessage
  /** The time at which he wrote it, in milliseconds since 1970. */
  at: number
  /** His words, typed alone or with a file, or spoken in a voice note. */
  words: string
  isVoiceNote?: boolean
  /** Resolves when the words of a voice note are there; the chat's turn waits for it. */
  hearing?: Promise<unknown>
  /** The reason why nobody could hear the voice note. */
  failure?: unknown
  /** It answers a dialogue's question for a password. */
  isPassword?: boolean
  /** It came in while the system behind a flow answered the chat. */
  isForFlow?: boolean
}

/** The messages of each chat since its last turn, oldest first. */
const messageBufferPerChatId = new ChatMap<Heard[]>(Infinity)

/** Nobody writes as much before an answer; without an end, one customer could take all memory. */
const MOST_MESSAGES = 200
const MOST_LETTERS = 200_000

/** Keeps a message for the chat's next turn. False where there is no room for it. */
export function storeMessageInBuffer(chat: ChatAddress, message: Heard): boolean {
  const messages = messageBufferPerChatId.get(chat) ?? []
  const letters = messages.reduce((sum, { words }) => sum + words.length, 0)
  if (messages.length >= MOST_MESSAGES || letters >= MOST_LETTERS) return false
  messageBufferPerChatId.set(chat, [...messages, message])
  return true
}

export const takeMessages = (chat: ChatAddress): Heard[] => messageBufferPerChatId.take(chat) ?? []

export const hasMessages = (chat: ChatAddress): boolean => messageBufferPerChatId.has(chat)

/** The chats whose turn is under way. */
export const processingStates = new ChatMap<true>(Infinity)

/** Whether a customer's messages wait for their turn, or are at it. */
export const isBeingAnswered = (chat: ChatAddress): boolean => hasMessages(chat) || processingStates.has(chat)

export const isAnyBeingAnswered = (): boolean =>
  [messageBufferPerChatId, processingStates].some(map => map.values().length > 0)
