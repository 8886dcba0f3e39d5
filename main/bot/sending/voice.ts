import { readFile, rm } from 'node:fs/promises'
import { settings } from '../../state.ts'
import { inBackground } from '../../timing.ts'
import { completeEngine } from '../llm/index.ts'
import { forWhatsApp, toMp3, toOpus, toWav, waveformOf } from '../util/index.ts'
import { keep, type Manner, post, type Recipient } from './post.ts'
import { sendMessage } from './texts.ts'

/** Sends a sound file as a voice note, or as ordinary audio. Whether it went out. */
export async function sendAudio(order: Recipient & Manner & { filePath: string; ptt?: boolean }): Promise<boolean> {
  const { filePath, ptt = true } = order
  try {
    const sound = await readFile(filePath)
    const isSent = await post(order, await (ptt ? asVoiceNote(sound) : asOrdinaryAudio(sound)))
    if (isSent) console.log(`🎙️ Resposta em áudio enviada (${ptt ? 'mensagem de voz' : 'áudio comum'})`)
    return isSent
  } catch (error) {
    console.error('❌ Erro ao enviar a resposta em áudio:', error)
    return false
  }
}

async function asVoiceNote(sound: Buffer) {
  const [audio, wav] = await Promise.all([toOpus(sound), toWav(sound)])
  // Many phones play nothing else, whatever it is called.
  if (audio.toString('latin1', 0, 4) !== 'OggS') throw new Error('sem o FFmpeg não há mensagens de voz')
  return { audio, mimetype: 'audio/ogg; codecs=opus', ptt: true, waveform: waveformOf(wav) }
}

const asOrdinaryAudio = async (sound: Buffer) => ({
  audio: await toMp3(sound),
  mimetype: 'audio/mpeg',
})

interface SpokenAnswer extends Recipient, Omit<Manner, 'messageId'> {
  /** The message that is answered. */
  messageId?: string | null
  answer: string
}

/** Answers by voice, or in writing where that cannot be. */
export async function sendAudioWithAI(order: SpokenAnswer): Promise<boolean> {
  const { answer, messageId, ...to } = order
  keep(to, { spoken: answer, messageId })
  return (await speakAnswer(order)) || sendMessage({ ...to, messageToSend: forWhatsApp(answer) })
}

const LINK = /https?:\/\/\S/

/** Speaks an answer with the voice of the account's engine. False when it has to be read: nothing was sent then. */
async function speakAnswer(order: SpokenAnswer): Promise<boolean> {
  const { messageId, answer, ...to } = order
  const { chatId, instanceId, line } = to
  if (LINK.test(answer)) {
    console.log('🔗 A resposta contém um link e vai como texto')
    return false
  }
  inBackground('Aviso de gravação', () => line.session?.sendPresenceUpdate('recording', chatId))
  try {
    const engine = completeEngine(settings.get(instanceId)!.AI_SELECTED)
    const filePath = await engine.speak({ text: answer, messageId, instanceId })
    const isSent = await sendAudio({ ...to, filePath, words: answer })
    inBackground('Arquivo de voz não apagado', () => rm(filePath, { force: true }))
    return isSent
  } catch (error) {
    console.error('❌ A resposta não pôde ser falada e vai como texto:', error)
    return false
  }
}
