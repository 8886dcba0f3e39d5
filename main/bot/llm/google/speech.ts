import { specialists, successorOf } from '../../../../shared/models.ts'
import { settings } from '../../../state.ts'
import { byLanguage } from '../../util/index.ts'
import type { Speech } from '../engine.ts'
import type { ServiceError } from '../failures.ts'
import { writeSpeech } from '../speech-files.ts'
import { speechAsWav } from '../wav.ts'
import { generateContent, inlineDataOf } from './service.ts'

const USUAL_VOICE = 'Kore'
const languageCodeOf = byLanguage({ pt: 'pt-BR', en: 'en', es: 'es' })

export async function generateAudioResponse({ text, messageId, instanceId }: Speech): Promise<string> {
  const stored = settings.get(instanceId)!.GEMINI_VOICE || USUAL_VOICE
  const voice = successorOf(stored) ?? stored
  const sound = await generateAudioGemini(instanceId, text, voice).catch((error: ServiceError) => {
    if (error.status !== 400 || voice === USUAL_VOICE) throw error
    console.warn(`⚠️ O Gemini recusou a voz ${voice}:`, error)
    return generateAudioGemini(instanceId, text, USUAL_VOICE)
  })
  return writeSpeech(sound, messageId)
}

const SMALLEST_SOUND_BYTES = 100

/** Speaks a text; gives a WAV file. */
async function generateAudioGemini(instanceId: string, text: string, voiceName: string): Promise<Buffer> {
  if (!text.trim()) throw new Error('O texto para a geração do áudio está vazio')
  const { speech, lightSpeech } = specialists.GEMINI
  const model = settings.get(instanceId)!.GEMINI_MODEL.includes('lite') ? lightSpeech : speech
  const speak = () =>
    generateContent(instanceId, {
      model,
      contents: [{ role: 'user', parts: [{ text }] }],
      responseModalities: ['AUDIO'],
      speechConfig: { voiceConfig: { prebuiltVoiceConfig: { voiceName } }, languageCode: languageCodeOf(instanceId) },
    })
  // Now and then the service answers without any sound, and speaks when it is asked again.
  const sound = inlineDataOf(await speak()) ?? inlineDataOf(await speak())
  if (!sound) throw new Error('O Gemini não devolveu nenhum áudio')
  if (sound.length < SMALLEST_SOUND_BYTES) throw new Error('O áudio devolvido pelo Gemini não é válido')
  return speechAsWav(sound)
}
