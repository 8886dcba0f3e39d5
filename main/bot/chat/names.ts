import { LatestMap } from '../../latest-map.ts'
import { inBackground } from '../../timing.ts'
import type { ChatAddress } from './chat-map.ts'

// Some customers hide their number. An id of its own stands for their chat then, until WhatsApp names the number.

/** By which id each of these chats is known now. */
const named = new LatestMap<string, string>()
/** And the other way round. */
const hidden = new LatestMap<string, string>()

/** The id by which a chat is known now: whoever deals with it may have begun before its number was known. */
export const knownAs = (chatId: string): string => named.get(chatId) ?? chatId

/** All ids by which a chat may be known to others, such as calendars. */
export const idsOf = (chatId: string): string[] => [chatId, hidden.get(chatId)].filter(id => id !== undefined)

type Move = (chat: ChatAddress, hiddenId: string) => void
const moves: Move[] = []

/** Has what an account keeps by the ids of chats follow those whose number becomes known. */
export const whenNamed = (move: Move): unknown => moves.push(move)

/** The chats whose things have been moved, by their accounts and hidden ids. */
const moved = new LatestMap<string, string>()

/** A customer whose number becomes known stays the same customer: all that the account knows of him goes along. */
export function nameChat(chat: ChatAddress, hiddenId: string): void {
  const { instanceId, chatId } = chat
  if (hiddenId === chatId) return
  const name = `${instanceId} ${hiddenId}`
  if (moved.get(name) === chatId) return
  moved.set(name, chatId)
  named.set(hiddenId, chatId)
  hidden.set(chatId, hiddenId)
  for (const move of moves) inBackground(`Dados de ${hiddenId} não passados a ${chatId}`, () => move(chat, hiddenId))
}
