import * as v from 'valibot'
import { speechAsMp3 } from './audio.ts'
import { transcribe } from './conversation.ts'
import { type Dialect, findModel } from './dialect.ts'
import { isReadable } from './files.ts'
import { readBody } from './schema.ts'
import { type Incoming, type Question, Refusal } from './service.ts'

const voices = 'alloy ash ballad cedar coral echo fable marin nova onyx sage shimmer verse'.split(' ')

const speechRequest = v.strictObject({
  model: v.string(),
  voice: v.picklist(voices),
  input: v.pipe(
    v.string(),
    v.nonEmpty("Invalid 'input': empty string."),
    v.maxLength(4096, "Invalid 'input': string too long. Expected a string with maximum length 4096."),
  ),
  instructions: v.optional(v.string()),
})

export function speech(request: Incoming, dialect: Dialect): Question {
  const { model, input } = readBody(speechRequest, request.body, dialect.wording)
  findModel('speech', model, request, dialect)
  return { kind: 'speech', text: input, unscripted: () => input, inForm: speechAsMp3 }
}

const RECORDING_LIMIT = 25 * 2 ** 20
const endings = ['flac', 'm4a', 'mp3', 'mp4', 'mpeg', 'mpga', 'oga', 'ogg', 'wav', 'webm']

const transcriptionRequest = v.strictObject({
  model: v.string(),
  file: v.object({ name: v.string(), base64: v.string() }),
  language: v.optional(
    v.pipe(v.string(), v.regex(/^[a-z]{2}$/, 'Language parameter must be specified in ISO-639-1 format.')),
  ),
})

export function transcription(request: Incoming, dialect: Dialect): Question {
  const { model, file } = readBody(transcriptionRequest, request.body, dialect.wording)
  findModel('transcription', model, request, dialect)
  const recording = Buffer.from(file.base64, 'base64')
  if (recording.length > RECORDING_LIMIT) {
    const message = `Maximum content size limit (${RECORDING_LIMIT}) exceeded (${recording.length} bytes read)`
    throw new Refusal({ status: 413, message, type: 'server_error' })
  }
  if (!endings.includes(file.name.split('.').at(-1)!) || !isReadable('audio', recording)) {
    const formats = endings.map(ending => `'${ending}'`).join(', ')
    throw new Refusal({ message: `Invalid file format. Supported formats: [${formats}]` })
  }
  return {
    kind: 'transcription',
    text: '',
    unscripted: () => transcribe(recording),
    inForm: text => ({ text }),
  }
}
