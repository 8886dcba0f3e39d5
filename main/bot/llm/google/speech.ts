import { specialists } from '../../../../shared/models.ts'
import { settings } from '../../../state.ts'
import type { Speech } from '../engine.ts'
import type { ServiceError } from '../requests.ts'
import { writeSpeech } from '../speech-files.ts'
import { generateContent, inlineDataOf } from './service.ts'
import { addWavHeader } from './wav.ts'

const USUAL_VOICE = 'Kore'

export async function generateAudioResponse({ text, messageId, instanceId }: Speech): Promise<string> {
  const voice = settings.get(instanceId)!.GEMINI_VOICE || USUAL_VOICE
  const sound = await generateAudioGemini(instanceId, text, voice).catch((error: ServiceError) => {
    if (error.status !== 400 || voice === USUAL_VOICE) throw error
    console.warn(`⚠️ O Gemini recusou a voz ${voice}:`, error)
    return generateAudioGemini(instanceId, text, USUAL_VOICE)
  })
  return writeSpeech(sound, messageId)
}

/** The service speaks in bare samples of this form. */
const SAMPLE_RATE = 24_000
const SAMPLE_BITS = 16
const CHANNELS = 1
const SMALLEST_SOUND_BYTES = 100

/** Speaks a text; gives a WAV file. */
async function generateAudioGemini(instanceId: string, text: string, voiceName: string): Promise<Buffer> {
  if (!text.trim()) throw new Error('O texto para a geração do áudio está vazio')
  const { speech, lightSpeech } = specialists.GEMINI
  const model = settings.get(instanceId)!.GEMINI_MODEL.includes('lite') ? lightSpeech : speech
  console.log(`🎙️ Gerando áudio com ${model}, voz: ${voiceName}`)
  const response = await generateContent(instanceId, {
    model,
    contents: [{ role: 'user', parts: [{ text }] }],
    responseModalities: ['AUDIO'],
    speechConfig: { voiceConfig: { prebuiltVoiceConfig: { voiceName } }, languageCode: 'pt-BR' },
  })
  const samples = inlineDataOf(response)
  if (!samples) throw new Error('O Gemini não devolveu nenhum áudio')
  if (samples.length < SMALLEST_SOUND_BYTES) throw new Error('O áudio devolvido pelo Gemini não é válido')
  return addWavHeader(samples, SAMPLE_RATE, SAMPLE_BITS, CHANNELS)
}
