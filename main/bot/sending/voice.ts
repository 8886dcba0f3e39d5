import { readFile, rm } from 'node:fs/promises'
import type { WaSession } from '../../../shared/whatsapp.ts'
import { settings } from '../../state.ts'
import { inBackground } from '../../timing.ts'
import { openLine, renewed } from '../chat/index.ts'
import { completeEngine } from '../llm/index.ts'
import { preprocessAudio } from '../util/index.ts'
import { sendMessage } from './texts.ts'

/** Sends a sound file as a voice note, or as ordinary audio. Whether it went out. */
export async function sendAudio(order: {
  chatId: string
  sock: WaSession
  instanceId: string
  filePath: string
  ptt?: boolean
}): Promise<boolean> {
  const { chatId, sock, instanceId, filePath, ptt = true } = order
  try {
    const audio = await preprocessAudio(await readFile(filePath), ptt ? 'mp3-low' : 'mp3-high')
    const mimetype = ptt ? 'audio/ogg; codecs=opus' : 'audio/mpeg'
    await renewed(sock, instanceId).sendMessage(chatId, { audio, mimetype, ptt })
    console.log(`🎙️ Resposta em áudio enviada (${ptt ? 'mensagem de voz' : 'áudio comum'})`)
    return true
  } catch (error) {
    console.error('❌ Erro ao enviar a resposta em áudio:', error)
    return false
  }
}

interface SpokenAnswer {
  chatId: string
  sock: WaSession
  instanceId: string
  /** The message that is answered. */
  messageId?: string | null
  answer: string
}

/** Answers by voice, or in writing where that cannot be. */
export async function sendAudioWithAI(order: SpokenAnswer): Promise<void> {
  if (!(await speakAnswer(order))) await sendMessage({ ...order, messageToSend: order.answer })
}

const LINK = /https?:\/\/\S/

/** Speaks an answer with the voice of the instance's engine. False when it has to be read: nothing was sent then. */
async function speakAnswer({ chatId, sock, instanceId, messageId, answer }: SpokenAnswer): Promise<boolean> {
  if (LINK.test(answer)) {
    console.log('🔗 A resposta contém um link e vai como texto')
    return false
  }
  inBackground('Aviso de gravação', () => renewed(sock, instanceId).sendPresenceUpdate('recording', chatId))
  try {
    const filePath = await completeEngine(settings.get(instanceId)?.AI_SELECTED).speak({
      text: answer,
      messageId,
      instanceId,
    })
    await openLine(instanceId)
    const isSent = await sendAudio({ chatId, sock, instanceId, filePath })
    inBackground('Arquivo de voz não apagado', () => rm(filePath, { force: true }))
    return isSent
  } catch (error) {
    console.error('❌ A resposta não pôde ser falada e vai como texto:', error)
    return false
  }
}
