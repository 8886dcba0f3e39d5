import { type ChatAddress, ChatMap } from '../chat/index.ts'

/** The latest wait for each customer's silence; one that is no longer here is over. */
export const watches = new ChatMap<object>()

export function stopWatching(chat: ChatAddress): void {
  if (!watches.has(chat)) return
  watches.delete(chat)
  console.log(`⏹️ Monitoramento de inatividade cancelado para ${chat.chatId}`)
}
