import {
  ChatMap,
  hasMessages,
  lineOf,
  storeMessageInBuffer,
  takeAllMessages,
  takeMessages,
} from '../../bot/chat/index.ts'
import { askedOfModel, isAnswering, processMessage } from '../../bot/pipeline.ts'
import type { BufferedMessage } from '../../bot/turn.ts'
import { settings } from '../../state.ts'
import { after, inBackground, type Timer } from '../../timing.ts'
import type { Arrival } from './arrival.ts'

/** The turns to come. */
const messageTimeouts = new ChatMap<Timer>()

const READ_DELAY_MS = 1000

/** Keeps a message for its chat's turn, which comes when the customer has been quiet for a while. */
export function awaitTurn(arrival: Arrival, content: BufferedMessage): void {
  const { instanceId, chatId, line, msg } = arrival
  // Another account has been paired meanwhile.
  if (line !== lineOf(instanceId)) return
  storeMessageInBuffer(arrival, { msg, content })
  after(READ_DELAY_MS, () => markRead(arrival))
  if (isAnswering(instanceId, chatId)) console.log(`⏳ A conversa ${chatId} está sendo respondida; a mensagem espera`)
  else planTurn(instanceId, chatId)
}

function markRead({ line, msg }: Arrival): void {
  inBackground('Confirmação de leitura', () => line.session?.readMessages([msg.key]))
}

/** Plans the chat's turn anew with every message: the latest one counts. */
function planTurn(instanceId: string, chatId: string): void {
  messageTimeouts.get(instanceId, chatId)?.cancel()
  const seconds = Number(settings.get(instanceId)!.SEGUNDOS_PARA_ESPERAR_ANTES_DE_GERAR_RESPOSTA)
  const turn = after(seconds * 1000, () =>
    inBackground(`A conversa ${chatId} não pôde ser respondida`, () => handOver(instanceId, chatId)),
  )
  messageTimeouts.set(instanceId, chatId, turn)
}

async function handOver(instanceId: string, chatId: string): Promise<void> {
  messageTimeouts.delete(instanceId, chatId)
  // A person has taken over, or the account has ended.
  if (!hasMessages({ instanceId, chatId })) return
  const line = lineOf(instanceId)
  if (!line.session) {
    // What the customer wrote during the drop belongs to the same turn.
    await line.isOpen()
    return planTurn(instanceId, chatId)
  }
  const waiting = takeMessages({ instanceId, chatId })
  const { AI_SELECTED } = settings.get(instanceId)!
  await processMessage({ instanceId, chatId, AI_SELECTED, waiting }, () => goOn(instanceId, chatId))
}

/** What a customer wrote during a turn gets a turn of its own. */
function goOn(instanceId: string, chatId: string): void {
  if (hasMessages({ instanceId, chatId })) planTurn(instanceId, chatId)
}

/** Takes what an account's customers still want answered. The function that comes back hands it to an account's chats. */
export function takeQuestions(instanceId: string): (instanceId: string) => void {
  const asked = askedOfModel(instanceId).map(([chatId, { waiting }]) => [chatId, waiting] as const)
  const questions = [...asked, ...takeAllMessages(instanceId)]
  return instanceId => {
    for (const [chatId, messages] of questions) {
      for (const message of messages) storeMessageInBuffer({ instanceId, chatId }, message)
      planTurn(instanceId, chatId)
    }
  }
}
