import { ChatMap } from './chat-map.ts'

/** When somebody last wrote in each chat, the customer or a person on the shop's phone; in milliseconds since 1970. */
const latestMessages = new ChatMap<number>()

let latestMessage = 0

export function breakSilence(instanceId: string, chatId: string, wroteAt: number): void {
  latestMessages.set(instanceId, chatId, Math.max(wroteAt, silentSince(instanceId, chatId)))
  latestMessage = Math.max(wroteAt, latestMessage)
}

/** 0 where nobody has written since the start. */
export const silentSince = (instanceId: string, chatId: string): number => latestMessages.get(instanceId, chatId) ?? 0

/** The same for all chats together. */
export const allSilentSince = (): number => latestMessage

/** What the customer read last from the shop, whoever wrote it. */
const latestWords = new ChatMap<string>()

export const rememberWords = (instanceId: string, chatId: string, text: string): void =>
  latestWords.set(instanceId, chatId, text)

export const latestWordsIn = (instanceId: string, chatId: string): string => latestWords.get(instanceId, chatId) ?? ''
