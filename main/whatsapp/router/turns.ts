import {
  chatsAtWork,
  currentSession,
  hasExcludedNumbersByIntervention,
  hasMessages,
  openLine,
  renewed,
  storeMessageInBuffer,
  takeMessages,
} from '../../bot/chat/index.ts'
import { processMessage } from '../../bot/pipeline.ts'
import { storeMessageIdTracking } from '../../bot/sending/index.ts'
import type { BufferedMessage } from '../../bot/turn.ts'
import { settings } from '../../state.ts'
import { after, inBackground } from '../../timing.ts'
import type { Arrival } from './arrival.ts'

/** The ids of the messages that turns were about, by chat; each list lasts for a day. */
export const messagesIdsAlreadyAnswered = new Map<string, Set<string>>()

const READ_DELAY_MS = 1000
const DAY_MS = 24 * 3_600_000

/** Keeps a message for its chat's turn, which comes when the customer has been quiet for a while. */
export function awaitTurn(arrival: Arrival, messageReceived: BufferedMessage): void {
  const { instanceId, chatId } = arrival
  storeMessageInBuffer({ instanceId, chatId, messageReceived })
  after(READ_DELAY_MS, () => markRead(arrival))
  planTurn(arrival)
}

function markRead({ instanceId, msg }: Arrival): void {
  inBackground('Confirmação de leitura', () => currentSession(instanceId)?.readMessages([msg.key]))
}

/** Plans the chat's turn anew with every message: the latest one counts. During a turn its end does it. */
function planTurn(arrival: Arrival): void {
  const { instanceId, chatId } = arrival
  const { messageTimeouts, processingStates } = chatsAtWork(instanceId)
  if (processingStates.get(chatId)) {
    console.log(`⏳ A conversa ${chatId} está sendo respondida; a mensagem fica para depois`)
    return
  }
  messageTimeouts.get(chatId)?.cancel()
  console.log(`⏳ Aguardando outras mensagens da conversa ${chatId}`)
  const seconds = Number(settings.get(instanceId)!.SEGUNDOS_PARA_ESPERAR_ANTES_DE_GERAR_RESPOSTA)
  const turn = after(seconds * 1000, () =>
    inBackground(`A conversa ${chatId} não pôde ser respondida`, () => handOver(arrival)),
  )
  messageTimeouts.set(chatId, turn)
}

async function handOver(arrival: Arrival): Promise<void> {
  const { instanceId, chatId, msg, historico, AI_SELECTED } = arrival
  const chats = chatsAtWork(instanceId)
  chats.messageTimeouts.delete(chatId)
  const sock = currentSession(instanceId)
  if (!sock) return afterDrop(arrival)
  const isTakenOver = hasExcludedNumbersByIntervention(chatId) && chats.activeChatId.has(chatId)
  const isForAnotherAccount = renewed(arrival.sock, instanceId) !== sock
  if (isTakenOver || isForAnotherAccount) takeMessages(arrival)
  if (!hasMessages(arrival)) return
  stayActive(chatId, chats.activeChatId)
  const context = { instanceId, chatId, chatName: msg.pushName, sock, AI_SELECTED, msg, historico, ...chats }
  await processMessage(context, messages => takeBack(arrival, messages))
  if (msg.key.id) storeMessageIdTracking({ chatId, msgId: msg.key.id, messagesIdsAlreadyAnswered })
}

/** In a function of its own, so that the day's timer does not keep the message as well. */
function stayActive(chatId: string, activeChatId: Set<string>): void {
  activeChatId.add(chatId)
  after(DAY_MS, () => activeChatId.delete(chatId))
}

/** Once the line is back, the turn waits anew: what the customer wrote during the drop belongs to it. */
async function afterDrop(arrival: Arrival): Promise<void> {
  const { instanceId, chatId } = arrival
  await openLine(instanceId)
  if (!chatsAtWork(instanceId).messageTimeouts.has(chatId)) planTurn(arrival)
}

/** What a customer wrote during a turn gets a turn of its own. */
function takeBack(arrival: Arrival, messages: BufferedMessage[]): void {
  const { instanceId, chatId, msg } = arrival
  for (const messageReceived of messages) storeMessageInBuffer({ instanceId, chatId, messageReceived })
  const historico = messages.map(message => ({
    key: { remoteJid: chatId },
    pushName: msg.pushName,
    message: { conversation: typeof message === 'string' ? message : message.textContent },
  }))
  planTurn({ ...arrival, msg: historico.at(-1)!, historico })
}
