import type { Content } from '@google/genai'
import { settings } from '../../../state.ts'
import { FileTooLarge, pictureType, recordingFile } from '../../util/index.ts'
import { READING_TIMEOUT_MS } from '../clients.ts'
import type { ReceivedFile, Recording } from '../engine.ts'
import { promptForFile, promptForTraining } from '../file-reply.ts'
import { answerNext } from './chat.ts'
import { generateText } from './service.ts'
import { getOrCreateChatSession, newSession } from './sessions.ts'

/** How one kind of file is read: all that differs between them. */
interface Reading {
  /** Puts the file into the request's form, under its true type: the service believes what it is told. */
  declare: (content: Buffer) => InlineData | Promise<InlineData>
  /** What the model is asked; the language of the answer follows. */
  prompt: (caption: string) => string
  mostBytes?: number
}

type InlineData = { mimeType: string; data: string }

const as = (mimeType: string) => (content: Buffer) => ({ mimeType, data: content.toString('base64') })

const asPicture = (content: Buffer) => as(pictureType(content))(content)

const MOST_BYTES = 20 * 2 ** 20

const voiceNote: Reading = {
  async declare(content) {
    const file = await recordingFile(content, ['ogg', 'mp3', 'wav', 'aac', 'flac'])
    return as(file.type)(Buffer.from(await file.arrayBuffer()))
  },
  prompt: () => 'Transcreva este áudio e responda somente com o texto falado. Idioma:',
}

const image: Reading = {
  declare: asPicture,
  prompt: caption => `${promptForFile(caption)}\n\nIdioma:`,
}

const video: Reading = {
  declare: as('video/mp4'),
  prompt: caption =>
    caption
      ? `Analise este vídeo no contexto que o remetente deu: "${caption}". Responda ao que ele quer saber e descreva as cenas, as pessoas e os objetos só no que importa para isso. Idioma:`
      : 'Descreva este vídeo em uma frase, com os objetos e o que mais aparecer de importante, e responda ao remetente como parte da conversa. Idioma:',
  mostBytes: MOST_BYTES,
}

const pdf: Reading = { declare: as('application/pdf'), prompt: image.prompt, mostBytes: MOST_BYTES }

type GivenFile = Pick<ReceivedFile, 'content' | 'instanceId'> & Partial<ReceivedFile>

/** Has one kind of file read, within the conversation of the chat that it comes from. */
const reader =
  ({ declare, prompt, mostBytes = Infinity }: Reading) =>
  async ({ content, caption = '', chatId, instanceId }: GivenFile): Promise<string> => {
    if (content.length > mostBytes) throw new FileTooLarge()
    const inlineData = await declare(content)
    const text = `${prompt(caption)} ${settings.get(instanceId)!.LANG || 'Português'}`
    const said: Content = { role: 'user', parts: [{ inlineData }, { text }] }
    return chatId
      ? answerNext(instanceId, getOrCreateChatSession({ instanceId, chatId }), said, READING_TIMEOUT_MS)
      : answerAlone(instanceId, said)
  }

/** The answer to what belongs to no conversation. */
function answerAlone(instanceId: string, said: Content, isWhole?: boolean): Promise<string> {
  const { model } = newSession(instanceId)
  return generateText(instanceId, { model, contents: [said], httpOptions: { timeout: READING_TIMEOUT_MS } }, isWhole)
}

/** Tells what a picture shows, for the assistant's instructions; a customer would get an answer to it. */
export async function describeImageGemini({ content, instanceId }: Pick<ReceivedFile, 'content' | 'instanceId'>) {
  const parts = [{ inlineData: asPicture(content) }, { text: promptForTraining(instanceId) }]
  return answerAlone(instanceId, { role: 'user', parts }, true)
}

export const processImageMessageGemini = reader(image)
export const processVideoMessageGemini = reader(video)
export const processPdfMessageGemini = reader(pdf)

const transcribe = reader(voiceNote)
export const convertAndTranscriptionAudioGemini = ({ bufferAudio, ...recording }: Recording): Promise<string> =>
  transcribe({ ...recording, content: bufferAudio })
