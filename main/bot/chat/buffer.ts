import type { WaMessage } from '../../../shared/whatsapp.ts'
import { type ChatAddress, WorkMap } from './chat-map.ts'
import { dropLeftOver, isRecalled, leftOver } from './left-over.ts'
import { seenTo } from './taken-in.ts'

/** A customer's message, and what it says. */
export interface Heard {
  msg: WaMessage
  /** What he typed, also with a file, or said in a voice note. */
  words: string
  isVoiceNote?: boolean
  /** What he is told of a voice note that nobody could hear. */
  apology?: string
  /** No model could be asked what the voice note says: one hears it as soon as it can. */
  isUnheard?: boolean
  /** When he wrote it, in milliseconds since 1970. */
  at?: number
  /** It has waited for a model: what he had read last when he wrote it. */
  readBefore?: string
  /** It has waited for a person of the shop, who has not answered it. */
  wasForPerson?: boolean
}

/** What each chat has written since its last turn, oldest first. */
const messageBufferPerChatId = new WorkMap<Heard[]>()

/** Nobody writes as much before an answer; without an end, one customer could take all memory. */
const MOST_MESSAGES = 500
const MOST_LETTERS = 200_000

const isFull = (messages: Heard[]): boolean =>
  messages.length >= MOST_MESSAGES || messages.reduce((letters, { words }) => letters + words.length, 0) >= MOST_LETTERS

export function storeMessageInBuffer(chat: ChatAddress, message: Heard): void {
  const messages = messageBufferPerChatId.get(chat) ?? []
  if (isFull(messages)) {
    console.warn(`⚠️ A conversa ${chat.chatId} escreve sem parar: mensagem ignorada`)
    seenTo(chat.instanceId, [message])
    return
  }
  messages.push(message)
  messageBufferPerChatId.set(chat, messages)
}

export const takeMessages = (chat: ChatAddress): Heard[] => messageBufferPerChatId.take(chat) ?? []

/**
 * What a customer corrects before it is answered counts as he has left it; without words he has taken it back. False where
 * the correction comes too late.
 */
export function correctMessage(chat: ChatAddress, id: string, words?: string): boolean {
  for (const place of [messageBufferPerChatId, leftOver]) {
    const messages = place.get(chat) ?? []
    const corrected = messages.find(({ msg }) => msg.key.id === id)
    if (!corrected) continue
    if (words) corrected.words = words
    else {
      place.set(
        chat,
        messages.filter(message => message !== corrected),
      )
      seenTo(chat.instanceId, [corrected])
    }
    return true
  }
  return false
}

/** Somebody else sees to what the chat has written, and gets it. */
export function dropMessages(chat: ChatAddress): Heard[] {
  const messages = takeMessages(chat)
  seenTo(chat.instanceId, messages)
  return [...dropLeftOver(chat), ...messages]
}

/** Whether a chat has something for its next turn. */
export const hasMessages = (chat: ChatAddress): boolean => messageBufferPerChatId.has(chat) || isRecalled(chat)
