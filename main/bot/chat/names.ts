import { LatestMap } from '../../latest-map.ts'
import { inBackground } from '../../timing.ts'

// Some customers hide their number. An id of its own stands for their chat then, until WhatsApp names the number.

/** By which id each of these chats is known now. */
const named = new LatestMap<string, string>()
/** And the other way round. */
const hidden = new LatestMap<string, string>()

/** The id by which a chat is known now: whoever deals with it may have begun before its number was known. */
export const knownAs = (chatId: string): string => named.get(chatId) ?? chatId

/** All ids by which a chat may be known to others, such as calendars. */
export const idsOf = (chatId: string): string[] => [chatId, hidden.get(chatId)].filter(id => id !== undefined)

type Move = (hiddenId: string, chatId: string) => void
const moves: Move[] = []

/** Has what is kept by the ids of chats follow those whose number becomes known. */
export const whenNamed = (move: Move): unknown => moves.push(move)

/** A customer whose number becomes known stays the same customer: all that is known of him goes along. */
export function nameChat(hiddenId: string, chatId: string): void {
  if (knownAs(hiddenId) === chatId) return
  named.set(hiddenId, chatId)
  hidden.set(chatId, hiddenId)
  for (const move of moves) inBackground(`Dados de ${hiddenId} não passados a ${chatId}`, () => move(hiddenId, chatId))
}
