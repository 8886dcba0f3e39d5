import { MINUTE_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import { type ChatAddress, ChatMap, isAsked, isOvertaken } from '../chat/index.ts'
import type { Chat } from '../sending/index.ts'
import type { Stage, Taken, Turn } from '../turn.ts'
import { givesUpIn } from '../words/index.ts'

/** What a dialogue waits for. No model reads a file before it, and nobody but the step that asked gets a password. */
export type Awaited = 'text' | 'file' | 'password'

interface Listener {
  /** Asks under this name. */
  name: string
  /** Whether it has asked the customer something that he may still answer. */
  isOpen(chat: ChatAddress): boolean
  /** Whether the customer quotes its question. */
  isQuoted(turn: Turn): boolean
  /** Whether a turn can mean nothing but the dialogue, whatever has been asked since. */
  isMeantBy(turn: Turn): Promise<boolean>
  /** The customer may leave its question unanswered. */
  isOptional?: boolean
  awaited(chat: ChatAddress): Awaited | undefined
  isPassword(chat: ChatAddress, typed: string): boolean
  /** What a customer was asked, and hears again when something else has been answered. */
  asked(chat: ChatAddress): string | undefined
  /** Asks him that again. */
  repeats(to: Chat): Promise<void>
  /** What somebody types with the word that begins the dialogue: the password that it asks for, or nothing yet. */
  typedAtOnce?(words: string, chat: ChatAddress): string | undefined
  /** Whether no model is needed to understand what the customer answers. */
  isPlain(turn: Turn): boolean
  answers(turn: Turn): Promise<Taken>
  resumes(instanceId: string): void
}

export const dialogues: Listener[] = []

/** Most customers are in none, and nothing has to be found out for them. */
const openWith = (chat: ChatAddress): Listener[] => dialogues.filter(({ isOpen }) => isOpen(chat))

/** Goes on with the questions that an account's customers have read just before the last process ended. */
export function resumeDialogues(instanceId: string): void {
  for (const dialogue of dialogues) dialogue.resumes(instanceId)
}

/** What the dialogue that a chat is in waits for; nothing where it is in none. */
export const awaited = (chat: ChatAddress): Awaited | undefined =>
  dialogues.map(dialogue => dialogue.awaited(chat)).find(Boolean)

/** Whether the last thing that a customer was asked is a dialogue's question, such as the one for a grade. */
export const isAskedInDialogue = (chat: ChatAddress): boolean => dialogues.some(({ name }) => isAsked(chat, name))

/** Whether a customer answers that question in words that need no model. */
export const answersPlainly = (turn: Turn): boolean =>
  dialogues.some(({ name, isPlain }) => isAsked(turn, name) && isPlain(turn))

/** Whether he gets what he wants, such as an appointment, only when he answers a question, be it behind an offer. */
export const hasToAnswer = (chat: ChatAddress): boolean =>
  dialogues.some(({ name, isOptional }) => !isOptional && (isAsked(chat, name) || isOvertaken(chat, name)))

/** When somebody wrote the word that begins a dialogue with a password, until he has been asked for it. */
export const opened = new ChatMap<number>()

/** What a customer is being asked in a dialogue, also while he speaks of something else. */
export const openQuestion = (chat: ChatAddress): string | undefined =>
  dialogues.map(dialogue => dialogue.asked(chat)).find(Boolean)

/**
 * Whether what a customer types may be the password that he was asked for, be it late or before the question: nobody else
 * learns it then.
 */
export function isPassword(chat: ChatAddress, words: string): boolean {
  for (const { typedAtOnce } of dialogues) {
    const typed = typedAtOnce?.(words, chat)
    if (typed === undefined) continue
    opened.set(chat, now())
    return typed !== ''
  }
  const isOpening = now() - (opened.get(chat) ?? 0) < MINUTE_MS
  return isOpening || openWith(chat).some(dialogue => dialogue.isPassword(chat, words))
}

/** Asks a customer again what he was asked in a dialogue, after something else has been answered. */
export async function repeatQuestion(to: Chat): Promise<void> {
  for (const { repeats } of dialogues) await repeats(to)
}

/** Whether a customer gives up the dialogue that has asked him last: his "sair" is meant for that, and for no reminders. */
export const leavesDialogue = (turn: Turn): boolean =>
  givesUpIn(turn.typedText) && dialogues.some(({ name, awaited }) => awaited(turn) && isAsked(turn, name))

/** Brings a password past all other stages to the dialogue that has asked for it. */
export const passwordAnswer: Stage = turn => {
  const asking = openWith(turn).find(dialogue => dialogue.isPassword(turn, turn.typedText))
  return asking ? asking.answers(turn).then(() => true) : false
}

/**
 * Gives a turn to the dialogue that it can only mean, to the one whose question it quotes, to the one whose question was read
 * last, then to those left open.
 */
export const dialogueAnswer: Stage = turn => {
  const open = openWith(turn)
  return open.length > 0 && offer(turn, open)
}

async function offer(turn: Turn, open: Listener[]): Promise<Taken> {
  for (const dialogue of open) {
    const isAnswered = (await dialogue.isMeantBy(turn)) && (await dialogue.answers(turn))
    if (!isAnswered) continue
    turn.lastly ??= () => repeatQuestion(turn)
    return isAnswered
  }
  const placeOf = ({ name, isQuoted }: Listener) => (isQuoted(turn) ? 0 : isAsked(turn, name) ? 1 : 2)
  for (const dialogue of open.toSorted((one, other) => placeOf(one) - placeOf(other))) {
    const isAnswered = await dialogue.answers(turn)
    if (isAnswered) return isAnswered
  }
  return false
}
