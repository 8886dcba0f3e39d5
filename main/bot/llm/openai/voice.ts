import { specialists } from '../../../../shared/models.ts'
import { settings } from '../../../state.ts'
import { READING_TIMEOUT_MS } from '../clients.ts'
import type { Recording, Speech } from '../engine.ts'
import { send } from '../requests.ts'
import { writeSpeech } from '../speech-files.ts'
import { clientOf } from './service.ts'

export async function generateAudioResponse({ text, messageId, instanceId }: Speech): Promise<string> {
  const { VOZ_DO_ASSISTENTE: voice, INSTRUCOES_DE_VOZ: instructions } = settings.get(instanceId)!
  console.log('Voz escolhida:', voice)
  const client = await clientOf(instanceId)
  const sound = await send({ model: specialists.GPT.speech, voice, input: text, instructions }, async request => {
    const answer = await client.audio.speech.create(request)
    return Buffer.from(await answer.arrayBuffer())
  })
  return writeSpeech(sound, messageId)
}

/** By the window's keys and by those of older versions. */
const languages: Record<string, string> = { en: 'en', en_us: 'en', es: 'es', es_es: 'es' }

export async function convertAndTranscriptionAudioOpenAI(recording: Recording): Promise<string | null> {
  try {
    const text = await transcribe(recording)
    if (!text.trim()) throw new Error('A transcrição veio vazia')
    console.log(`Transcrição da OpenAI: "${text}"`)
    return text
  } catch (error) {
    console.error('❌ Erro ao transcrever o áudio com a OpenAI:', error)
    return null
  }
}

async function transcribe({ bufferAudio, instanceId }: Recording): Promise<string> {
  const client = await clientOf(instanceId)
  const file = new File([bufferAudio], 'audio.wav')
  const language = languages[settings.get(instanceId)!.LANG] ?? 'pt'
  const { text } = await send({ model: specialists.GPT.transcription, file, language }, request =>
    client.audio.transcriptions.create(request, { timeout: READING_TIMEOUT_MS }),
  )
  return text
}
