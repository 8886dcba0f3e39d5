import type { Stage, Turn } from '../turn.ts'

/** A file is read by no model first, and a password reaches nobody but the step that has asked for it. */
export type Awaited = 'text' | 'file' | 'password'

export type Address = Pick<Turn, 'instanceId' | 'chatId'>

interface Listener {
  awaited(chat: Address): Awaited | undefined
  answers: Stage
}

export const dialogues: Listener[] = []

/** What the dialogue that a chat is in waits for; nothing where it is in none. */
export const awaited = (chat: Address): Awaited | undefined =>
  dialogues.map(dialogue => dialogue.awaited(chat)).find(Boolean)

/** Brings a password past all other stages to the dialogue that has asked for it. */
export const passwordAnswer: Stage = async turn => {
  const asking = dialogues.find(dialogue => dialogue.awaited(turn) === 'password')
  await asking?.answers(turn)
  return asking !== undefined
}
