import { DAY_MS } from '../../../shared/units.ts'
import type { WaMessage } from '../../../shared/whatsapp.ts'
import { now } from '../../clock.ts'
import { settings } from '../../state.ts'
import { inBackground } from '../../timing.ts'
import {
  createQueues,
  customerWrote,
  idsOf,
  isAutomatic,
  isOpenQuestion,
  isOurTurn,
  isWithPerson,
  personWrote,
  registerMessageOnHistory,
  rememberWords,
  saysThanks,
  setExpiration,
  settle,
  shopSaid,
  type TakenIn,
  takeIn,
  tellOnce,
} from '../chat/index.ts'
import { awaited } from '../dialogue/index.ts'
import { runFlows } from '../flows/index.ts'
import { expirationOf, isRecording, isSaid, isShown, partOf, typedIn } from '../media/index.ts'
import { answersNotice } from '../notices/index.ts'
import { hearLate, isInStage } from '../pipeline.ts'
import { inSilence, isSentByUs, LatestIds, storeMessageIdTracking } from '../sending/index.ts'
import { shouldReplyToMessage } from '../util/index.ts'
import { hasGotIt, promisesMore } from '../words/index.ts'
import { type Arrival, alreadyAnswered, arrivalOf, lowerCaseText, type NewMessages } from './arrival.ts'
import { isReading, leaveOpen, readContent, readCorrection } from './content.ts'
import { holdFirstMessage } from './first-message.ts'
import { tellHistory } from './history.ts'
import { holdsPassword } from './passwords.ts'
import { leaveOutByList, leaveToPerson, obeyPeople } from './people.ts'
import { endsHere } from './turns.ts'
import { askAgain } from './unreadable.ts'

/** One step of a message's way to its chat's turn; true when the message goes no further. */
type Step = (arrival: Arrival) => boolean | Promise<boolean>

const steps: Step[] = [
  readSign,
  learnExpiration,
  learnWords,
  readCorrection,
  holdFirstMessage,
  tellFlows,
  obeyPeople,
  leaveOutByList,
  askAgain,
  leaveOutByKind,
  leaveToPerson,
  readContent,
]

/** The same for what was written while the application was closed: nobody answers it, but it counts. */
const stepsInAbsence: Step[] = [learnExpiration, learnWords, obeyPeople, overhear]

/** Leads what customers write, and what the owner writes on his phone, to the turn that answers it. */
export function handleMessagesUpsert(event: NewMessages): void {
  for (const msg of event.messagesUpsert.messages) {
    inBackground(`A mensagem ${msg.key.id} não pôde ser tratada`, () => receive(msg, event))
  }
}

const inOrder = createQueues()

/** Whether a message is on its way to the model that answers it. */
export const isTakingIn = (instanceId: string): boolean =>
  inOrder.isBusy(instanceId) || isReading(instanceId) || isInStage(instanceId)

async function receive(msg: WaMessage, event: NewMessages): Promise<void> {
  const arrival = await arrivalOf(msg, event)
  if (!arrival || isKnown(arrival)) return
  const isLate = isFromBefore(msg, event)
  if (isLate) Object.assign(arrival, inSilence(arrival))
  takeIn(arrival, msg, holdsPassword(arrival, msg))
  await inOrder(arrival, async () => {
    // What goes all the way is seen to when it has been read.
    for (const step of isLate ? stepsInAbsence : steps) {
      const ends = step(arrival)
      if (ends && (await ends)) return endsHere(arrival)
    }
  })
}

/**
 * Whether a message was written while the application was closed. Of type "append" is also what was written during a drop,
 * which still wants an answer.
 */
const isFromBefore = ({ messageTimestamp }: WaMessage, { messagesUpsert, since }: NewMessages): boolean =>
  messagesUpsert.type === 'append' && Number(messageTimestamp) < Math.floor(since / 1000)

/** What came with its content. Ids are the senders' own: each chat has its own. */
const known = new LatestIds()
const namesOf = ({ chatId, msg }: Pick<TakenIn, 'chatId' | 'msg'>): string[] =>
  idsOf(chatId).map(id => `${id}${msg.key.id}`)

/** WhatsApp delivers a message again when it has not heard that it arrived, or when it could not be read before. */
function isKnown(arrival: Arrival): boolean {
  if (namesOf(arrival).some(name => known.has(name))) return true
  if (arrival.msg.message) remember(arrival)
  return false
}

/** Has a message not taken in again. */
export const remember = (message: Pick<TakenIn, 'chatId' | 'msg'>): void => known.add(namesOf(message)[0]!)

/** Has a message taken in once more. */
export function forget(message: TakenIn): void {
  for (const name of namesOf(message)) known.delete(name)
  alreadyAnswered.delete(message.chatId)
}

/** Many answer "Quer mesmo cancelar?" by putting a 👍 on it: that counts as if they had typed it. */
function readSign(arrival: Arrival): boolean {
  const { key, text } = partOf(arrival.msg, 'reactionMessage') ?? {}
  const isAnswer = text && key?.id && awaited(arrival) && isOpenQuestion(arrival, key.id)
  if (isAnswer) arrival.msg = { ...arrival.msg, message: { conversation: text } }
  return false
}

/** Answers disappear when the chat's other messages do. */
function learnExpiration(arrival: Arrival): boolean {
  const seconds = expirationOf(arrival.msg)
  if (seconds !== undefined) setExpiration(arrival, seconds)
  return false
}

/** Neither side is silent then, and a customer may answer what the owner has asked. */
function learnWords(arrival: Arrival): boolean {
  const { instanceId, chatId, msg, since } = arrival
  if (!isSaid(msg)) return false
  const message = typedIn(msg)
  if (msg.key.fromMe) {
    const isOurs = isSentByUs(msg.key.id!)
    arrival.isAutomatic = !isOurs && isAutomatic(arrival, lowerCaseText(msg), since)
    // Another account on the same phone has told him something: a question of this one stays open.
    if (isOurs) shopSaid(arrival, message, { inPassing: true })
    else if (!arrival.isAutomatic) personWrote(arrival, since, { owes: promisesMore(message) })
    // Nobody answers a greeting that the phone has put behind the shop's question.
    if (!arrival.isAutomatic && !holdsPassword(arrival, msg)) rememberWords(arrival, 'shop', message || '📎')
    // What a person writes is told with the words that it answers, by `tellLater`.
    if (message && (isOurs || arrival.isAutomatic)) registerMessageOnHistory({ instanceId, chatId, message })
    // The model that is about to answer need not greet the customer once more.
    if (arrival.isAutomatic && isOurTurn(arrival)) tellHistory(arrival)
  } else {
    customerWrote(arrival, since, { wantsAnswer: !isThanks(arrival) })
    if (isOurTurn(arrival) && hasGotIt(message)) settle(arrival)
  }
  return false
}

/** A sticker says no more than an emoji, and nobody answers it; nor a vote, which nobody here can read. */
function isThanks({ msg, ...chat }: Arrival): boolean {
  const words = typedIn(msg)
  return words ? saysThanks(chat, words) : !isShown(msg) && !isRecording(msg) && !msg.key.isViewOnce
}

/** Flows hear that a password came, but not which. */
function tellFlows(arrival: Arrival): boolean {
  const { instanceId } = arrival
  // The system behind a flow would talk to the shop's own people.
  if (answersNotice(arrival) || !settings.get(instanceId)!.FLUXO_ATIVO || !tellOnce(instanceId, arrival.msg))
    return false
  const msg = holdsPassword(arrival, arrival.msg)
    ? { ...arrival.msg, message: { conversation: '********' } }
    : arrival.msg
  runFlows({ ...arrival, msg }, lowerCaseText(msg))
  return false
}

async function overhear(arrival: Arrival): Promise<boolean> {
  const { instanceId, chatId, msg } = arrival
  const words = typedIn(msg)
  if (msg.key.fromMe || holdsPassword(arrival, msg)) return true
  const isSeenTo = words !== '' && (await hearLate({ instanceId, chatId, heard: [{ msg, words }] }))
  const isOpen = !isSeenTo && !isThanks(arrival) && !isWithPerson(arrival, arrival.since) && isRecent(arrival)
  if (isOpen) leaveOpen(arrival)
  return !isOpen
}

/** Who was not answered on Friday evening may ask again on Monday. */
const isRecent = ({ since }: Arrival): boolean => now() - since < 3 * DAY_MS

function leaveOutByKind({ msg, messageType, chatId }: Arrival): boolean {
  const isTakenIn = isSaid(msg) && shouldReplyToMessage(msg, messageType, alreadyAnswered, chatId)
  if (isTakenIn) storeMessageIdTracking({ chatId, msgId: msg.key.id, messagesIdsAlreadyAnswered: alreadyAnswered })
  return !isTakenIn
}
