import type { OpenAI } from 'openai'
import { specialists } from '../../../../shared/models.ts'
import { settings } from '../../../state.ts'
import { recordingFile, spokenLanguage } from '../../util/index.ts'
import { usable } from '../answers.ts'
import type { Recording, Speech } from '../engine.ts'
import { send } from '../requests.ts'
import { writeSpeech } from '../speech-files.ts'
import { readAloud } from './reading.ts'
import { clientOf } from './service.ts'

/** Speaks at once as long as the maker offers that, and then has the text read aloud. */
export async function generateAudioResponse({ text, messageId, instanceId }: Speech): Promise<string> {
  const { VOZ_DO_ASSISTENTE: voice, INSTRUCOES_DE_VOZ: instructions } = settings.get(instanceId)!
  const client = await clientOf(instanceId)
  const sound = await send({ model: specialists.GPT.speech, voice, input: text, instructions }, async request => {
    if (request.model !== specialists.GPT.speech) return readAloud(instanceId, request)
    const answer = await client.audio.speech.create(request)
    return Buffer.from(await answer.arrayBuffer())
  })
  return writeSpeech(sound, messageId)
}

export async function convertAndTranscriptionAudioOpenAI({ bufferAudio, instanceId }: Recording): Promise<string> {
  const client = await clientOf(instanceId)
  const file = await recordingFile(bufferAudio, ['ogg', 'mp3', 'm4a', 'wav', 'flac', 'webm'])
  const language = spokenLanguage(instanceId)
  const request: Transcription = { model: specialists.GPT.transcription, file, language }
  const { text } = await send(
    request,
    request => client.audio.transcriptions.create(request),
    request =>
      request.model === specialists.GPT.transcription
        ? request
        : { ...request, language: undefined, languages: [language] },
  )
  return usable(text, false, true)
}

type Transcription = OpenAI.Audio.TranscriptionCreateParamsNonStreaming<'json'>
