import { rm } from 'node:fs/promises'
import { settings } from '../../state.ts'
import { delay, inBackground } from '../../timing.ts'
import { openLine } from '../chat/index.ts'
import { sendAudio, sendMessage } from '../sending/index.ts'
import type { Turn } from '../turn.ts'
import { splitMessages, splitMessagesIntoLargerParts } from '../util/index.ts'
import { generateAudioResponseSelector } from './selectors.ts'

/** Sends an answer in several messages: sentence by sentence or in larger parts, as the owner likes it. */
export async function sendInParts(turn: Turn, answer: string): Promise<void> {
  const isCutFine = settings.get(turn.instanceId)!.QUEBRAR_MENSAGENS === true
  const parts = isCutFine ? splitMessages(answer) : splitMessagesIntoLargerParts(answer)
  for (const part of parts) await send(turn, part, turn.activeChatId)
}

const LINK = /https?:\/\/\S/

/** Speaks an answer. One that holds a link, or that cannot be spoken, goes as a text. */
export async function sendSpoken(turn: Turn, answer: string): Promise<void> {
  if (LINK.test(answer)) console.log('🔗 A resposta contém um link e vai como texto')
  else if (await speak(turn, answer)) return
  await send(turn, answer)
}

/** False when no voice note went out. */
async function speak(turn: Turn, text: string): Promise<boolean> {
  const { chatId, instanceId, msg } = turn
  inBackground('Aviso de gravação', () => turn.sock.sendPresenceUpdate('recording', chatId))
  try {
    const filePath = await generateAudioResponseSelector({ text, messageId: msg.key.id, instanceId })
    console.log('🎙️ Áudio da resposta gerado')
    try {
      return await sendAudio({ chatId, filePath, sock: turn.sock, instanceId })
    } finally {
      await rm(filePath, { force: true })
    }
  } catch (error) {
    console.error('❌ A resposta não pôde ser falada e vai como texto:', error)
    return false
  }
}

const LINE_CHECK_MS = 1000

/** Sends one message of an answer; a line that breaks holds it up, but does not cut the answer off. */
async function send(turn: Turn, messageToSend: string, activeChatId?: Set<string>): Promise<void> {
  const { chatId, instanceId } = turn
  const sock = await openLine(instanceId)
  if (turn.sock !== sock) throw new Error('Outra conta foi conectada durante a resposta')
  try {
    await sendMessage({ chatId, instanceId, sock, messageToSend, activeChatId })
  } catch (error) {
    if (sock.isConnected()) throw error
    await delay(LINE_CHECK_MS)
    await send(turn, messageToSend, activeChatId)
  }
}
