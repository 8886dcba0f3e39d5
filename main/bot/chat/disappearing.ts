import { type ChatAddress, ChatMap } from './chat-map.ts'

/** The seconds after which each chat's messages disappear, where they do. */
const timers = new ChatMap<number>()

export function setExpiration(chat: ChatAddress, seconds: number): void {
  if (seconds > 0) timers.set(chat, seconds)
  else timers.delete(chat)
}

export const expirationIn = (chat: ChatAddress): number | undefined => timers.get(chat)
