import type { WaMessage } from '../../../shared/whatsapp.ts'
import { settings } from '../../state.ts'
import { inBackground } from '../../timing.ts'
import { createQueues, idsOf, type TakenIn, takeIn, tellOnce } from '../chat/index.ts'
import { runFlows } from '../flows/index.ts'
import { isSaid } from '../media/index.ts'
import { answersNotice } from '../notices/index.ts'
import { isInStage } from '../pipeline.ts'
import { inSilence, LatestIds, storeMessageIdTracking } from '../sending/index.ts'
import { shouldReplyToMessage } from '../util/index.ts'
import { overhear } from './absence.ts'
import { type Arrival, alreadyAnswered, arrivalOf, lowerCaseText, type NewMessages } from './arrival.ts'
import { isReading, readContent, readCorrection } from './content.ts'
import { holdFirstMessage } from './first-message.ts'
import { learnExpiration, learnWords, readSign } from './learning.ts'
import { leaveOutByList, leaveToPerson, obeyPeople } from './people.ts'
import { endsHere } from './turns.ts'
import { askAgain } from './unreadable.ts'

/** One step of a message's way to its chat's turn. True ends it there; so does "waits", but somebody still has to see to it. */
type Step = (arrival: Arrival) => boolean | 'waits' | Promise<boolean>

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

/** What was written while the application was closed takes these. */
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
  takeIn(arrival, msg, arrival.isPassword)
  await inOrder(arrival, async () => {
    // What goes all the way is seen to when it has been read.
    for (const step of isLate ? stepsInAbsence : steps) {
      const ends = step(arrival)
      if (ends === 'waits') return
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

/** Flows hear that a password came, but not which. */
function tellFlows(arrival: Arrival): boolean {
  const { instanceId } = arrival
  if (!settings.get(instanceId)!.FLUXO_ATIVO) return false
  // The system behind a flow would talk to the shop's own people.
  if (answersNotice(arrival) || !tellOnce(instanceId, arrival.msg)) return false
  const msg = arrival.isPassword ? { ...arrival.msg, message: { conversation: '********' } } : arrival.msg
  runFlows({ ...arrival, msg }, lowerCaseText(msg))
  return false
}

function leaveOutByKind({ msg, messageType, chatId }: Arrival): boolean {
  const isTakenIn = isSaid(msg) && shouldReplyToMessage(msg, messageType, alreadyAnswered, chatId)
  if (isTakenIn) storeMessageIdTracking({ chatId, msgId: msg.key.id, messagesIdsAlreadyAnswered: alreadyAnswered })
  return !isTakenIn
}
