import { settings } from '../../state.ts'
import { inBackground } from '../../timing.ts'
import {
  correctMessage,
  createQueues,
  type Heard,
  isPromised,
  isWithPerson,
  rememberWords,
  stayActive,
} from '../chat/index.ts'
import { awaited, isPassword } from '../dialogue/index.ts'
import { flowInCharge } from '../flows/index.ts'
import { apologyFor, engineNamed, isTrouble } from '../llm/index.ts'
import {
  answerLocation,
  bringsFile,
  isRecording,
  isShown,
  itemsOrdered,
  partOf,
  spokenIn,
  typedIn,
} from '../media/index.ts'
import { callStaff } from '../notices/index.ts'
import { takeAskedInAbsence } from './absence.ts'
import type { Arrival } from './arrival.ts'
import { tellCorrected, tellHistory, tellLater } from './history.ts'
import { correctionForStaff } from './texts.ts'
import { awaitTurn, endsHere } from './turns.ts'

/** A long recording takes minutes; what the customer writes meanwhile waits this long for it. */
const PATIENCE_MS = 10_000
const inOrder = createQueues(PATIENCE_MS)
export const isReading = inOrder.isBusy

/** Finds out what a message says while the chat's next message is already on its way. */
export function readContent(arrival: Arrival): boolean {
  stayActive(arrival)
  for (const message of [...takeAskedInAbsence(arrival), arrival]) {
    inBackground(`A mensagem ${message.msg.key.id} não pôde ser lida`, () => inOrder(arrival, () => take(message)))
  }
  return false
}

/** Has the chat's turn hear a message as the customer has changed it since, or no longer, where he has deleted it. */
export function readCorrection(arrival: Arrival): boolean {
  const { key, editedMessage, type } = partOf(arrival.msg, 'protocolMessage') ?? {}
  const id = key?.id
  // 0 deletes a message for everybody.
  if (id && !arrival.msg.key.fromMe && (editedMessage || type === 0)) {
    const words = editedMessage ? typedIn({ key, message: editedMessage }) : undefined
    inBackground(`A correção da mensagem ${id} não foi lida`, () =>
      inOrder(arrival, async () => {
        if (!correctMessage(arrival, id, words) && words) tellOfCorrection(arrival, words)
      }),
    )
  }
  return false
}

/** Nobody answers a message once more because of a typing error, but "quero 3" may have been "quero 2". */
function tellOfCorrection(arrival: Arrival, words: string): void {
  const { instanceId, chatId, msg } = arrival
  const customer = { instanceId, chatId, chatName: msg.pushName }
  if (arrival.isPassword || isPassword(customer, words)) return
  tellCorrected(customer, words)
  rememberWords(customer, 'customer', words)
  // The staff may be baking two by now.
  if (!isPromised(customer)) return
  inBackground('A equipe não soube de uma correção', () => callStaff(customer, correctionForStaff(instanceId)))
}

async function take(arrival: Arrival): Promise<void> {
  let said: Omit<Heard, 'msg'> | undefined
  try {
    said = await read(arrival)
  } finally {
    if (said) awaitTurn(arrival, said)
    else endsHere(arrival)
  }
}

/** Gives what is to be answered; nothing where somebody else sees to the message. */
async function read(arrival: Arrival): Promise<Omit<Heard, 'msg'> | undefined> {
  const { chatId, instanceId, msg } = arrival
  const words = typedIn(msg)
  // Nobody but the dialogue that has asked for it gets the file or the password.
  if (awaited(arrival) === 'file' || isPassword(arrival, words)) return { words }
  // The system behind the chat's flow looks at a file itself; what was written with it may be meant for a dialogue.
  if (isShown(msg) && !words && flowInCharge(arrival)) return undefined
  if (!flowInCharge(arrival) && !arrival.wasForPerson && (await answerLocation(arrival))) return undefined
  const engine = engineNamed(settings.get(instanceId)!.AI_SELECTED)
  // A model without a key costs its answer only: bookings, invoices and opt-outs need none.
  await engine.openSession?.(instanceId, chatId).catch(error => console.error('❌ Conversa com o modelo:', error))
  tellHistory(arrival)
  const said = isRecording(msg)
    ? await heardIn(arrival, words)
    : { words: [words, ...(await itemsOrdered(arrival.line, msg))].join('\n') }
  if (isWithPerson(arrival, arrival.since)) {
    console.log(`🙋 Uma pessoa já respondeu à conversa ${chatId}`)
    tellLater(arrival, said.words)
    return undefined
  }
  if (said.words || said.apology || said.isUnheard || bringsFile(msg)) return said
  console.log(`📭 Nada a responder na mensagem de ${chatId}`)
  return undefined
}

/** What is said in a recording counts like what is typed; a file waits for the turn, since most need no look at it. */
async function heardIn(arrival: Arrival, typed: string): Promise<Omit<Heard, 'msg'>> {
  try {
    const spoken = await spokenIn(arrival, arrival.msg)
    return { words: [typed, spoken].filter(Boolean).join('\n'), isVoiceNote: true }
  } catch (error) {
    const apology = apologyFor(arrival.instanceId, error, 'voiceNote')
    return { words: typed, apology, isUnheard: isTrouble(error) }
  }
}
