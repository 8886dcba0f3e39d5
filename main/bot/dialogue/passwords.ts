import { type ChatAddress, isAsked, isUnanswered } from '../chat/index.ts'
import { givesUpIn, isOnlyThanks } from '../words/index.ts'
import { awaitedAt, type Progress, type Script } from './script.ts'

/** Whether what a customer types may be the password that the dialogue has asked him for. */
export function isPasswordFor<P extends Progress>(script: Script<P>, chat: ChatAddress, typed: string): boolean {
  const { chats } = script
  const progress = chats.latest(chat)
  if (!progress || awaitedAt(script, progress) !== 'password') return false
  const isLastAsked = isAsked(chat, chats.name)
  return chats.has(chat) || (isLastAsked && mayBePassword(typed)) || isLatePassword(script, chat, typed)
}

/** Offers may have come since he was asked for it, but he has written nothing. */
export function isLatePassword<P extends Progress>(script: Script<P>, chat: ChatAddress, typed: string): boolean {
  const progress = script.chats.latest(chat)
  if (!progress?.asked || awaitedAt(script, progress) !== 'password') return false
  return isSurelyPassword(typed) && isUnanswered(chat, progress.asked)
}

/** Whether a word is among what is typed that nobody greets, thanks or gives up with. */
export const mayBePassword = (typed: string): boolean =>
  typed.split('\n').some(line => /^(?=\S*\d|\S{6})\S+$/.test(line.trim()) && !isOnlyThanks(line) && !givesUpIn(line))

/** Letters and digits in one word, which nobody says to anything else. */
const isSurelyPassword = (typed: string): boolean => /^(?=\S*\d)(?=\S*\p{L})[\p{L}\d@#!_*-]{6,}$/u.test(typed.trim())
