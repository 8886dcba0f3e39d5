import * as v from 'valibot'
import type { WaMessage } from '../../../shared/whatsapp.ts'
import { accountMaps } from '../../storage/index.ts'
import { type ChatAddress, ChatMap } from './chat-map.ts'

/** A customer's message, and what it says. */
export interface Heard {
  msg: WaMessage
  /** When he wrote it, in milliseconds since 1970. */
  at: number
  /** What he typed, also with a file, or said in a voice note. */
  words: string
  isVoiceNote?: boolean
  /** Resolves when the words of a voice note are there; the chat's turn waits for it. */
  hearing?: Promise<unknown>
  /** Why nobody could hear it. */
  failure?: unknown
  /** It answers a dialogue's question for a password. */
  isPassword?: boolean
}

/** What each chat has written since its last turn, oldest first. */
const messageBufferPerChatId = new ChatMap<Heard[]>(Infinity)

/** Nobody writes as much before an answer; without an end, one customer could take all memory. */
const MOST_MESSAGES = 200
const MOST_LETTERS = 200_000

/** False where there is no room for it. */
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

/** Whether any customer waits for an answer that is being found or will be. */
export const isAnyAnswered = (): boolean =>
  [messageBufferPerChatId, processingStates].some(map => map.values().length > 0)

const takenInForm = v.object({
  chatId: v.string(),
  msg: v.custom<WaMessage>(msg => typeof (msg as WaMessage | null)?.key?.id === 'string'),
  /** How many processes have had it. */
  times: v.number(),
})
export type TakenIn = v.InferOutput<typeof takenInForm>

const PAUSE_MS = 50

/**
 * The messages that nobody has seen to yet. WhatsApp counts them as delivered: whatever ends the process, the next one goes
 * on with them.
 */
const unanswered = accountMaps<TakenIn>('unanswered.json', takenInForm, { pauseMs: PAUSE_MS })

/** Gives how many processes have had the message, this one included. */
export function takeIn({ instanceId, chatId }: ChatAddress, msg: WaMessage): number {
  const messages = unanswered(instanceId)
  const times = (messages.get(msg.key.id!)?.times ?? 0) + 1
  messages.set(msg.key.id!, { chatId, msg, times })
  return times
}

/** Nobody has to do anything with these messages any more. */
export function seenTo(instanceId: string, messages: Pick<WaMessage, 'key'>[]): void {
  for (const { key } of messages) unanswered(instanceId).delete(key.id!)
}

export const allTakenIn = (instanceId: string): TakenIn[] => [...unanswered(instanceId).values()]
