import { settings } from '../../state.ts'
import { delay } from '../../timing.ts'
import { openLine, renewed } from '../chat/index.ts'
import { sendMessage, speakAnswer } from '../sending/index.ts'
import type { Turn } from '../turn.ts'
import { splitMessages, splitMessagesIntoLargerParts } from '../util/index.ts'

/** Sends an answer in several messages: sentence by sentence or in larger parts, as the owner likes it. */
export async function sendInParts(turn: Turn, answer: string): Promise<void> {
  const isCutFine = settings.get(turn.instanceId)!.QUEBRAR_MENSAGENS === true
  const parts = isCutFine ? splitMessages(answer) : splitMessagesIntoLargerParts(answer)
  for (const part of parts) await send(turn, part, turn.activeChatId)
}

/** Speaks an answer; one that cannot be spoken goes as a text. */
export async function sendSpoken(turn: Turn, answer: string): Promise<void> {
  const { chatId, instanceId, sock, msg } = turn
  if (await speakAnswer({ chatId, instanceId, sock, messageId: msg.key.id, answer })) return
  await send(turn, answer)
}

const LINE_CHECK_MS = 1000

/** Sends one message of an answer; a line that breaks holds it up, but does not cut the answer off. */
async function send(turn: Turn, messageToSend: string, activeChatId?: Set<string>): Promise<void> {
  const { chatId, instanceId } = turn
  const sock = await openLine(instanceId)
  if (renewed(turn.sock, instanceId) !== sock) throw new Error('Outra conta foi conectada durante a resposta')
  try {
    await sendMessage({ chatId, instanceId, sock, messageToSend, activeChatId })
  } catch (error) {
    if (sock.isConnected()) throw error
    await delay(LINE_CHECK_MS)
    await send(turn, messageToSend, activeChatId)
  }
}
