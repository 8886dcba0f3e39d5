import { ChatMap } from './chat-map.ts'

/** After how many seconds each chat's messages disappear, where they do. */
const timers = new ChatMap<number>()

export function setExpiration(instanceId: string, chatId: string, seconds: number): void {
  if (seconds > 0) timers.set(instanceId, chatId, seconds)
  else timers.delete(instanceId, chatId)
}

export const expirationIn = (instanceId: string, chatId: string): number | undefined => timers.get(instanceId, chatId)
