import {
  A_FILE,
  customerWrote,
  isAutomatic,
  isOpenQuestion,
  isOurTurn,
  personWrote,
  registerMessageOnHistory,
  rememberWords,
  saysThanks,
  setExpiration,
  settle,
  shopSaid,
} from '../chat/index.ts'
import { awaited } from '../dialogue/index.ts'
import { expirationOf, isRecording, isSaid, isShown, partOf, typedIn } from '../media/index.ts'
import { isSentByUs } from '../sending/index.ts'
import { hasGotIt, promisesMore } from '../words/index.ts'
import { type Arrival, lowerCaseText } from './arrival.ts'
import { personAnswers } from './for-person.ts'
import { tellHistory } from './history.ts'

// What the application learns from a message whoever is to answer it.

/** Many answer "Quer mesmo cancelar?" by putting a 👍 on it: that counts as if they had typed it. */
export function readSign(arrival: Arrival): boolean {
  const { key, text } = partOf(arrival.msg, 'reactionMessage') ?? {}
  const isAnswer = text && key?.id && awaited(arrival) && isOpenQuestion(arrival, key.id)
  if (isAnswer) arrival.msg = { ...arrival.msg, message: { conversation: text } }
  return false
}

/** Answers disappear when the chat's other messages do. */
export function learnExpiration(arrival: Arrival): boolean {
  const seconds = expirationOf(arrival.msg)
  if (seconds !== undefined) setExpiration(arrival, seconds)
  return false
}

/** Neither side is silent then, and a customer may answer what the owner has asked. */
export function learnWords(arrival: Arrival): boolean {
  if (!isSaid(arrival.msg)) return false
  if (arrival.msg.key.fromMe) learnFromShop(arrival)
  else learnFromCustomer(arrival)
  return false
}

function learnFromShop(arrival: Arrival): void {
  const { instanceId, chatId, msg, since } = arrival
  const message = typedIn(msg)
  const author = authorOf(arrival)
  arrival.author = author
  // Another account on the same phone has told him something: a question of this one stays open.
  if (author === 'assistant') shopSaid(arrival, message, { inPassing: true })
  if (author === 'person') {
    personWrote(arrival, since, { owes: promisesMore(message) })
    personAnswers(arrival)
  }
  // Nobody answers a greeting that the phone has put behind the shop's question.
  if (author !== 'phone' && !arrival.isPassword) rememberWords(arrival, 'shop', message || A_FILE)
  // What a person writes is told with the words that it answers, by `tellLater`.
  if (author !== 'person' && message) registerMessageOnHistory({ instanceId, chatId, message })
  // The model that is about to answer need not greet the customer once more.
  if (author === 'phone' && isOurTurn(arrival)) tellHistory(arrival)
}

function authorOf(arrival: Arrival): Arrival['author'] {
  const { msg, since } = arrival
  if (isSentByUs(msg.key.id!)) return 'assistant'
  return isAutomatic(arrival, lowerCaseText(msg), since) ? 'phone' : 'person'
}

function learnFromCustomer(arrival: Arrival): void {
  customerWrote(arrival, arrival.since, { wantsAnswer: !isThanks(arrival) })
  if (isOurTurn(arrival) && hasGotIt(typedIn(arrival.msg))) settle(arrival)
}

/** A sticker says no more than an emoji, and nobody answers it; nor a vote, which nobody here can read. */
export function isThanks({ msg, ...chat }: Arrival): boolean {
  const words = typedIn(msg)
  return words ? saysThanks(chat, words) : !isShown(msg) && !isRecording(msg) && !msg.key.isViewOnce
}
