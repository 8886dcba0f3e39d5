import type { WaMessage } from '../../../shared/whatsapp.ts'
import { settings } from '../../state.ts'
import { inBackground } from '../../timing.ts'
import {
  createQueues,
  floorOf,
  type Heard,
  isWithPerson,
  rememberWords,
  stayActive,
  takeHistory,
} from '../chat/index.ts'
import { awaited, isPassword, repeatQuestion } from '../dialogue/index.ts'
import { flowInCharge } from '../flows/index.ts'
import { type Engine, engineNamed } from '../llm/index.ts'
import { answerLocation, isShown, type MessageTypeResult, readMessage, typedIn } from '../media/index.ts'
import { callStaff } from '../notices/index.ts'
import { endsReminders } from '../pipeline.ts'
import { chat, isSpoken } from '../sending/index.ts'
import { forWhatsApp } from '../util/index.ts'
import type { Arrival } from './arrival.ts'
import { shopWrote } from './texts.ts'
import { awaitTurn } from './turns.ts'

/** A large file takes minutes; what the customer writes meanwhile waits this long for it. */
const PATIENCE_MS = 10_000
const inOrder = createQueues(PATIENCE_MS)
export const isReading = inOrder.isBusy

/** Finds out what a message says while the chat's next message is already on its way. */
export function readContent(arrival: Arrival): boolean {
  stayActive(arrival)
  inBackground(`A mensagem ${arrival.msg.key.id} não pôde ser lida`, () => inOrder(arrival, () => read(arrival)))
  return true
}

async function read(arrival: Arrival): Promise<void> {
  const { chatId, instanceId, msg } = arrival
  const words = typedIn(msg)
  // No model reads the file or the password that a dialogue has asked for.
  if (awaited(arrival) === 'file' || isPassword(arrival, words)) return awaitTurn(arrival, { words })
  if (isShown(msg) && flowInCharge(arrival)) return leaveToFlow(arrival)
  if (await answerLocation(arrival)) return
  const aiSelected = settings.get(instanceId)!.AI_SELECTED
  const engine = engineNamed(aiSelected)
  // A model without a key costs its answer only: bookings, invoices and opt-outs need none.
  await engine?.openSession?.(instanceId, chatId).catch(error => console.error('❌ Conversa com o modelo:', error))
  if (engine?.rememberExchange) tellHistory(arrival, engine.rememberExchange)
  const result = await readMessage({ msg, aiSelected, instanceId, chatId })
  if (!result?.textContent && !result?.responseAI) console.log(`📭 Nada a responder na mensagem de ${chatId}`)
  else if (isWithPerson(arrival, arrival.since)) {
    console.log(`🙋 Uma pessoa já respondeu à conversa ${chatId}`)
  } else {
    if (result.textContent) awaitTurn(arrival, saidIn(msg, result))
    else if (words && (await endsReminders({ instanceId, chatId, heard: [{ msg, words }] }))) return
    if (result.responseAI && !flowInCharge(arrival)) await answerAtOnce(arrival, result, result.responseAI)
  }
}

/** What a picture shows is no word of the customer's. */
const saidIn = (msg: WaMessage, { category, textContent }: MessageTypeResult): Omit<Heard, 'msg'> =>
  isShown(msg)
    ? { words: typedIn(msg), shown: textContent }
    : { words: textContent, isVoiceNote: category === 'audio' || undefined }

/** The system behind the chat's flow looks at a file itself; what the customer wrote with it may be meant for a dialogue. */
function leaveToFlow(arrival: Arrival): void {
  const words = typedIn(arrival.msg)
  if (words) awaitTurn(arrival, { words })
}

/** "Quero!" may answer what the shop has written without the model. */
function tellHistory({ instanceId, chatId }: Arrival, remember: NonNullable<Engine['rememberExchange']>): void {
  const answer = takeHistory({ instanceId, chatId })
  if (answer) remember({ said: shopWrote, answer, chatId, instanceId })
}

async function answerAtOnce(arrival: Arrival, result: MessageTypeResult, answer: string) {
  const { instanceId, chatId, since, msg } = arrival
  const record = settings.get(instanceId)!
  const floor = floorOf(arrival)
  const to = chat(instanceId, chatId, since, floor)
  // It is no part of a turn, in which the staff would find it.
  if (!result.textContent) rememberWords(arrival, 'customer', `📎 ${typedIn(msg)}`)
  const isWhole = result.category === 'image' && engineNamed(record.AI_SELECTED)?.image?.answersWhole
  try {
    const customer = { instanceId, chatId, chatName: msg.pushName }
    const owes = result.isForStaff && (await callStaff(customer, 'Um cliente enviou um PDF, que ninguém leu ainda.'))
    if (!isWhole) await to.answer(answer, { owes })
    else if (isSpoken([], record)) await to.speak(answer, msg.key.id)
    else await to.say(forWhatsApp(answer))
    if (!result.textContent) await repeatQuestion(to)
  } finally {
    floor.leaves()
  }
}
