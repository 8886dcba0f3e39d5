import type { ChatAddress } from '../chat/index.ts'
import type { Stage } from '../turn.ts'

/** What a dialogue waits for. No model reads a file before it, and nobody but the step that asked gets a password. */
export type Awaited = 'text' | 'file' | 'password'

interface Listener {
  awaited(chat: ChatAddress): Awaited | undefined
  question(chat: ChatAddress): string | undefined
  answers: Stage
}

export const dialogues: Listener[] = []

/** What the dialogue that a chat is in waits for; nothing where it is in none. */
export const awaited = (chat: ChatAddress): Awaited | undefined =>
  dialogues.map(dialogue => dialogue.awaited(chat)).find(Boolean)

/** What a chat was asked last, for whoever has answered something else meanwhile; empty where it is in no dialogue. */
export const openQuestion = (chat: ChatAddress): string =>
  dialogues.map(dialogue => dialogue.question(chat)).find(Boolean) ?? ''

/** Brings a password past all other stages to the dialogue that has asked for it. */
export const passwordAnswer: Stage = async turn => {
  const asking = dialogues.find(dialogue => dialogue.awaited(turn) === 'password')
  await asking?.answers(turn)
  return asking !== undefined
}
