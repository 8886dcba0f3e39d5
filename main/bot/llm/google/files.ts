import type { Part } from '@google/genai'
import { settings } from '../../../state.ts'
import { pictureType, recordingFile } from '../../util/index.ts'
import type { Recording, SeenFile } from '../engine.ts'
import { instructionsForPicture } from '../file-reply.ts'
import { generateText } from './service.ts'
import { modelOf } from './sessions.ts'

/** A file under its true type: the service believes what it is told. */
export const asPart = ({ kind, content }: Pick<SeenFile, 'kind' | 'content'>): Part =>
  inline(types[kind](content), content)

const types = { picture: pictureType, pdf: () => 'application/pdf', video: () => 'video/mp4' }

const inline = (mimeType: string, content: Buffer): Part => ({
  inlineData: { mimeType, data: content.toString('base64') },
})

/** The answer to what belongs to no conversation. */
function answerAlone(instanceId: string, parts: Part[], systemInstruction?: string): Promise<string> {
  const contents = [{ role: 'user', parts }]
  return generateText(instanceId, { model: modelOf(instanceId), contents, systemInstruction }, true)
}

/** Tells what a picture shows; a customer would get an answer to it. */
export const describeImageGemini = ({ content, instanceId }: { content: Buffer; instanceId: string }) =>
  answerAlone(instanceId, [asPart({ kind: 'picture', content })], instructionsForPicture(instanceId))

export async function convertAndTranscriptionAudioGemini({ bufferAudio, instanceId }: Recording): Promise<string> {
  const file = await recordingFile(bufferAudio, ['ogg', 'mp3', 'wav', 'aac', 'flac'])
  const text = `Transcreva este áudio e responda somente com o texto falado. Idioma: ${settings.get(instanceId)!.LANG}`
  return answerAlone(instanceId, [inline(file.type, Buffer.from(await file.arrayBuffer())), { text }])
}
