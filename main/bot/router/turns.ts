import { settings } from '../../state.ts'
import { after, inBackground, type Timer } from '../../timing.ts'
import {
  type ChatAddress,
  ChatMap,
  type Heard,
  hasMessages,
  lineOf,
  storeMessageInBuffer,
  takeAllMessages,
  takeMessages,
} from '../chat/index.ts'
import { askedOfModel, isAnswering, processMessage } from '../pipeline.ts'
import type { Arrival } from './arrival.ts'

/** The turns to come. */
const messageTimeouts = new ChatMap<Timer>()

const READ_DELAY_MS = 1000

/** Keeps a message for its chat's turn, which comes when the customer has been quiet for a while. */
export function awaitTurn(arrival: Arrival, said: Omit<Heard, 'msg'>): void {
  const { instanceId, chatId, line, msg, since } = arrival
  // Another account has been paired meanwhile.
  if (line !== lineOf(instanceId)) return
  storeMessageInBuffer(arrival, { ...said, msg, at: since })
  after(READ_DELAY_MS, () => markRead(arrival))
  if (isAnswering(arrival)) console.log(`⏳ A conversa ${chatId} está sendo respondida; a mensagem espera`)
  else planTurn({ instanceId, chatId })
}

function markRead({ line, msg }: Arrival): void {
  inBackground('Confirmação de leitura', () => line.session?.readMessages([msg.key]))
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
  if (!line.session) {
    // What the customer wrote during the drop belongs to the same turn.
    await line.whenOpen()
    return planTurn(chat)
  }
  const heard = takeMessages(chat)
  await processMessage({ ...chat, heard }, () => goOn(chat))
}

/** What a customer wrote during a turn gets a turn of its own. */
function goOn(chat: ChatAddress): void {
  if (hasMessages(chat)) planTurn(chat)
}

/** Takes what an account's customers still want answered. The function that comes back hands it to an account's chats. */
export function takeUnanswered(instanceId: string): (instanceId: string) => void {
  const asked = askedOfModel(instanceId).map(({ chatId, heard }) => [chatId, heard] as const)
  const unanswered = [...asked, ...takeAllMessages(instanceId)]
  return instanceId => {
    for (const [chatId, messages] of unanswered) {
      for (const message of messages) storeMessageInBuffer({ instanceId, chatId }, message)
      planTurn({ instanceId, chatId })
    }
  }
}
