import type { Content } from '@google/genai'
import { settings } from '../../../state.ts'
import { pictureType, recordingFile } from '../../util/index.ts'
import { apologies } from '../apologies.ts'
import { READING_TIMEOUT_MS } from '../clients.ts'
import type { ReceivedFile, Recording } from '../engine.ts'
import { fixedPdfAnswer, promptForFile, promptForTraining, videoTooLarge } from '../file-reply.ts'
import { answerNext } from './chat.ts'
import { generateText } from './service.ts'
import { getOrCreateChatSession, newSession } from './sessions.ts'

/** How one kind of file is read: all that differs between them. */
interface Reading {
  /** For the log. */
  task: string
  /** Puts the file into the request's form, under its true type: the service believes what it is told. */
  declare: (content: Buffer) => InlineData | Promise<InlineData>
  /** What the model is asked; the language of the answer follows. */
  prompt: (caption: string) => string
  /** An answer for which the file need not be read. */
  answerUnread?: (instanceId: string) => string | undefined
  apology: string
  /** What a customer is told whose file is larger than `MOST_BYTES`; without it every size is tried. */
  tooLarge?: string
  /** How many letters of the answer the log shows. */
  shown: number
}

type InlineData = { mimeType: string; data: string }

const as = (mimeType: string) => (content: Buffer) => ({ mimeType, data: content.toString('base64') })

const asPicture = (content: Buffer) => as(pictureType(content))(content)

const MOST_BYTES = 20 * 2 ** 20

const voiceNote: Reading = {
  task: 'transcrição do áudio',
  async declare(content) {
    const file = await recordingFile(content, ['ogg', 'mp3', 'wav', 'aac', 'flac'])
    return as(file.type)(Buffer.from(await file.arrayBuffer()))
  },
  prompt: () => 'Transcreva este áudio e responda somente com o texto falado. Idioma:',
  apology: apologies.voiceNote,
  shown: 50,
}

const image: Reading = {
  task: 'análise da imagem',
  declare: asPicture,
  prompt: caption => `${promptForFile(caption)}\n\nIdioma:`,
  apology: apologies.image,
  shown: 50,
}

const video: Reading = {
  task: 'análise do vídeo',
  declare: as('video/mp4'),
  prompt: caption =>
    caption
      ? `Analise este vídeo no contexto que o remetente deu: "${caption}". Responda ao que ele quer saber e descreva as cenas, as pessoas e os objetos só no que importa para isso. Idioma:`
      : 'Descreva este vídeo em uma frase, com os objetos e o que mais aparecer de importante, e responda ao remetente como parte da conversa. Idioma:',
  apology: apologies.video,
  tooLarge: videoTooLarge,
  shown: 100,
}

const pdf: Reading = {
  task: 'análise do PDF',
  declare: as('application/pdf'),
  prompt: image.prompt,
  answerUnread: fixedPdfAnswer,
  apology: apologies.file,
  tooLarge: 'Desculpe, o arquivo PDF é grande demais. O tamanho máximo permitido é de 20MB.',
  shown: 100,
}

type GivenFile = Pick<ReceivedFile, 'content' | 'instanceId'> & Partial<ReceivedFile>

/** Has one kind of file read, within the conversation of the chat that it comes from; an apology answers a failure. */
const reader =
  (reading: Reading) =>
  async (file: GivenFile): Promise<string> => {
    try {
      return await read(reading, file)
    } catch (error) {
      console.error(`❌ Erro na ${reading.task}:`, error)
      return (isTooLarge(error) && reading.tooLarge) || reading.apology
    }
  }

/** The service, too, may name the limit when it refuses a file. */
const isTooLarge = (error: unknown) => error instanceof Error && error.message.includes('20MB')

async function read(reading: Reading, { content, caption = '', chatId, instanceId }: GivenFile): Promise<string> {
  if (content.length === 0) throw new Error('O arquivo está vazio')
  if (reading.tooLarge && content.length > MOST_BYTES) throw new Error('O arquivo passa do máximo de 20MB')
  const ready = reading.answerUnread?.(instanceId)
  if (ready) return ready
  const inlineData = await reading.declare(content)
  const text = `${reading.prompt(caption)} ${settings.get(instanceId)!.LANG || 'Português'}`
  const said: Content = { role: 'user', parts: [{ inlineData }, { text }] }
  const answer = await (chatId
    ? answerNext(instanceId, getOrCreateChatSession(instanceId, chatId), said, READING_TIMEOUT_MS)
    : answerAlone(instanceId, said))
  console.log(`✅ Concluída a ${reading.task}: ${answer.slice(0, reading.shown)}...`)
  return answer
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
