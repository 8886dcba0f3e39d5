import type { WaMessage } from '../../../shared/whatsapp.ts'
import { settings } from '../../state.ts'
import { after, inBackground, type Timer } from '../../timing.ts'
import {
  Answer,
  type ChatAddress,
  ChatMap,
  type Floor,
  floorOf,
  type Heard,
  hasMessages,
  leftOverOf,
  lineOf,
  readBefore,
  recall,
  seenTo,
  storeMessageInBuffer,
  takeLeftOver,
  takeMessages,
} from '../chat/index.ts'
import { answersPlainly } from '../dialogue/index.ts'
import { whenBack } from '../llm/index.ts'
import { isAnswering, processMessage } from '../pipeline.ts'
import { chat } from '../sending/index.ts'
import { turnOf } from '../turn.ts'
import type { Arrival } from './arrival.ts'

/** The turns to come. */
const messageTimeouts = new ChatMap<Timer>()

/** Keeps a message for its chat's turn, which comes when the customer has been quiet for a while. */
export function awaitTurn(arrival: Arrival, said: Omit<Heard, 'msg'>): void {
  const { instanceId, chatId, line, msg, since, wasForPerson } = arrival
  // Another account has been paired meanwhile.
  if (line !== lineOf(instanceId)) return
  storeMessageInBuffer(arrival, { ...said, msg, at: since, readBefore: readBefore(instanceId, msg), wasForPerson })
  if (isAnswering(arrival)) console.log(`⏳ A conversa ${chatId} está sendo respondida; a mensagem espera`)
  else planTurn({ instanceId, chatId })
}

/** Nobody answers a message, or somebody has done so already. */
export function endsHere(arrival: Arrival): void {
  if (arrival.line === lineOf(arrival.instanceId)) seenTo(arrival.instanceId, [arrival])
}

/** Plans the chat's turn anew with every message: the latest one counts. */
function planTurn(chat: ChatAddress): void {
  messageTimeouts.get(chat)?.cancel()
  const seconds = Number(settings.get(chat.instanceId)!.SEGUNDOS_PARA_ESPERAR_ANTES_DE_GERAR_RESPOSTA)
  const turn = after(seconds * 1000, () =>
    inBackground(`A conversa ${chat.chatId} não pôde ser respondida`, () => handOver(chat)),
  )
  messageTimeouts.set(chat, turn)
}

async function handOver(chat: ChatAddress): Promise<void> {
  messageTimeouts.delete(chat)
  // A person has taken over, or the account has ended.
  if (!hasMessages(chat)) return
  const line = lineOf(chat.instanceId)
  if (!line.isRead) {
    // What was written during a drop, by the customer or by the owner, belongs to the same turn.
    await line.whenRead()
    return planTurn(chat)
  }
  const heard = takeTurn(chat)
  if (heard.length === 0) return
  await answerTo(chat, heard, floor => processMessage({ ...chat, heard }, floor, () => goOn(chat)))
}

/** What a chat has written, with what no model could answer before. Plain words to a dialogue's question need none. */
function takeTurn(to: ChatAddress): Heard[] {
  const written = takeMessages(to)
  const isMore = written.length > 0 && leftOverOf(to).length > 0
  const isAlone = isMore && answersPlainly(turnOf(chat(to.instanceId, to.chatId), written))
  return isAlone ? written : [...takeLeftOver(to), ...written]
}

/** Who has waited for a model need not write once more. */
whenBack(instanceId => {
  for (const chat of recall(instanceId)) if (!isAnswering(chat)) planTurn(chat)
})

/** What a customer wrote during a turn gets a turn of its own. */
function goOn(chat: ChatAddress): void {
  if (hasMessages(chat)) planTurn(chat)
}

/** Has messages answered. The customer sees that they were read when his answer begins, or when there is none. */
export async function answerTo(
  chat: ChatAddress,
  messages: { msg: Pick<WaMessage, 'key'> }[],
  work: (floor: Floor) => Promise<void>,
): Promise<void> {
  const { instanceId } = chat
  const line = lineOf(instanceId)
  const keys = messages.map(({ msg }) => msg.key)
  const markRead = () => inBackground('Confirmação de leitura', () => line.session?.readMessages(keys))
  const answer = new Answer(chat, keys, markRead)
  const floor = floorOf(chat, answer)
  try {
    await work(floor)
  } finally {
    floor.leaves()
    // The next process goes on with what the end of the account's connection has cut off.
    if (line === lineOf(instanceId)) {
      answer.begins()
      // What no model could answer waits for the next turn, be it in the next process.
      const left = leftOverOf(chat).map(({ msg }) => msg.key.id)
      const answered = messages.filter(({ msg }) => !left.includes(msg.key.id))
      seenTo(instanceId, answered)
      answer.ends()
    }
  }
}
