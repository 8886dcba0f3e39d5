import { type ChatAddress, ChatMap } from './chat-map.ts'

/** Words that one side of a chat has said without the model that answers there. */
export interface Said {
  by: 'customer' | 'shop'
  words: string
}

const MOST_LETTERS = 4000
const MOST_ENTRIES = 30

/** The words of which each chat's model still has to be told, oldest first. */
const untold = new ChatMap<Said[]>()

export function note(chat: ChatAddress, by: Said['by'], words: string): void {
  if (!words.trim()) return
  const said = [...untoldIn(chat), { by, words: words.slice(0, MOST_LETTERS) }]
  untold.set(chat, said.slice(-MOST_ENTRIES))
}

export const untoldIn = (chat: ChatAddress): Said[] => untold.get(chat) ?? []

/** The model has answered, and knows this from now on. */
export function told(chat: ChatAddress, known: Said[]): void {
  untold.set(
    chat,
    untoldIn(chat).filter(said => !known.includes(said)),
  )
}

export const forgetSaid = (instanceId: string): void => untold.deleteInstance(instanceId)
