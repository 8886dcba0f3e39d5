import * as v from 'valibot'
import type { WaMessage } from '../../../shared/whatsapp.ts'
import { accountMaps } from '../../storage/index.ts'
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

const takenInForm = v.object({
  msg: v.custom<WaMessage>(msg => typeof (msg as WaMessage | null)?.key?.id === 'string'),
  /** The number of processes that have had it. */
  times: v.number(),
})

const PAUSE_MS = 50

/**
 * The messages that nobody has seen to yet. WhatsApp counts them as delivered, so the next process goes on with them,
 * however this one ends.
 */
const unanswered = accountMaps('unanswered.json', takenInForm, { pauseMs: PAUSE_MS })

/** Keeps a message until somebody has seen to it. */
export function takeIn(instanceId: string, msg: WaMessage): void {
  const messages = unanswered(instanceId)
  messages.set(msg.key.id!, { msg, times: (messages.get(msg.key.id!)?.times ?? 0) + 1 })
}

/** Lets go of messages with which nobody has to do anything any more. */
export function seenTo(instanceId: string, messages: { msg: WaMessage }[]): void {
  for (const { msg } of messages) unanswered(instanceId).delete(msg.key.id!)
}

/** A message that so many processes have left may be what ended them. */
const MOST_TIMES = 3

/** Gives the messages that the last process has left, and gives up those that too many have. */
export function leftBehind(instanceId: string): WaMessage[] {
  const messages = unanswered(instanceId)
  for (const [id, { times }] of messages) if (times >= MOST_TIMES) messages.delete(id)
  return [...messages.values()].map(({ msg }) => msg)
}
