import type { ChatAddress } from '../chat/index.ts'
import type { Chat } from '../sending/index.ts'
import type { Stage, Turn } from '../turn.ts'

/** What a dialogue waits for. No model reads a file before it, and nobody but the step that asked gets a password. */
export type Awaited = 'text' | 'file' | 'password'

interface Listener {
  awaited(chat: ChatAddress): Awaited | undefined
  isPassword(chat: ChatAddress, typed: string): boolean
  /** Asks a chat's open question again. */
  repeats(to: Chat): Promise<void>
  /** Whether a turn leaves the dialogue by its own word. */
  isLeftBy(turn: Turn): boolean
  answers: Stage
}

export const dialogues: Listener[] = []

/** What the dialogue that a chat is in waits for; nothing where it is in none. */
export const awaited = (chat: ChatAddress): Awaited | undefined =>
  dialogues.map(dialogue => dialogue.awaited(chat)).find(Boolean)

/** Whether what a customer types may be the password that he was asked for, be it late: nobody else learns it then. */
export const isPassword = (chat: ChatAddress, typed: string): boolean =>
  dialogues.some(dialogue => dialogue.isPassword(chat, typed))

/** Asks a customer again what he was asked in a dialogue, after something else has been answered. */
export async function repeatQuestion(to: Chat): Promise<void> {
  for (const dialogue of dialogues) await dialogue.repeats(to)
}

/** Whether a customer leaves the dialogue that he is in, in whose own word. */
export const leavesDialogue = (turn: Turn): boolean => dialogues.some(dialogue => dialogue.isLeftBy(turn))

/** Brings a password past all other stages to the dialogue that has asked for it. */
export const passwordAnswer: Stage = async turn => {
  const asking = dialogues.find(dialogue => dialogue.isPassword(turn, turn.typedText))
  await asking?.answers(turn)
  return asking !== undefined
}

/** Gives a turn to the dialogue whose question the customer read last. */
export const dialogueAnswer: Stage = async turn => {
  for (const dialogue of dialogues) if (await dialogue.answers(turn)) return true
  return false
}
