/*
 * Turns requests for speech and for transcription into a `Question`, which holds the kind, a way
 * to get a text when none is scripted, and the form of the reply. Bodies are checked against a
 * schema first; recordings are then decoded from base64 and tested by their bytes. Whatever fails
 * a check here ends in a thrown `Refusal`, so a returned question has passed them all. Both ways
 * of transcribing end in `heard` and differ in their checks and reply.
 */
import * as v from 'valibot'
import { speechAsMp3 } from './audio.ts'
import { transcribe } from './conversation.ts'
import { type Dialect, findModel } from './dialect.ts'
import { type Format, isOneOf } from './files.ts'
import { readBody } from './schema.ts'
import { type Incoming, type Question, Refusal } from './service.ts'

const voices = 'alloy ash ballad cedar coral echo fable marin nova onyx sage shimmer verse'.split(' ')

/**
 * `voice` and `instructions` are checked but go no further than this. An input of 4096 UTF-16
 * units passes, one of 4097 does not.
 */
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

/** How each ending of a file's name has its bytes read. */
const endings: Record<string, Format> = {
  flac: 'flac',
  m4a: 'mp4',
  mp3: 'mp3',
  mp4: 'mp4',
  mpeg: 'mp3',
  mpga: 'mp3',
  oga: 'ogg',
  ogg: 'ogg',
  wav: 'wav',
  webm: 'webm',
}

/**
 * 26,214,400 bytes, measured after decoding; a recording of exactly that size still passes.
 */
const RECORDING_LIMIT = 25 * 2 ** 20

const file = v.object({ name: v.string(), base64: v.string() })
/**
 * Two lowercase letters: "pt" passes, "PT" and "pt-BR" do not.
 */
const language = v.pipe(v.string(), v.regex(/^[a-z]{2}$/, 'Language parameter must be specified in ISO-639-1 format.'))
/**
 * Each model has its own fields: one takes a single `language`, the other a list under
 * `languages[]`. A model that `findModel` accepts for transcription needs an entry here, since the
 * lookup takes it for granted.
 */
const transcriptionRequests: Record<string, v.GenericSchema<unknown, { file: v.InferOutput<typeof file> }>> = {
  'whisper-1': v.strictObject({ model: v.string(), file, language: v.optional(language) }),
  'gpt-transcribe': v.strictObject({ model: v.string(), file, 'languages[]': v.optional(v.array(language)) }),
}

export function transcription(request: Incoming, dialect: Dialect): Question {
  // Reads the model alone, with a schema that tolerates other fields, because the strict schema
  // can be chosen only once the model is known.
  const { model } = readBody(v.object({ model: v.string() }), request.body, dialect.wording)
  findModel('transcription', model, request, dialect)
  const { file } = readBody(transcriptionRequests[model]!, request.body, dialect.wording)
  const recording = Buffer.from(file.base64, 'base64')
  if (recording.length > RECORDING_LIMIT) {
    const message = `Maximum content size limit (${RECORDING_LIMIT}) exceeded (${recording.length} bytes read)`
    throw new Refusal({ status: 413, message, type: 'server_error' })
  }
  // "note.ogg" gives "ogg"; a name without a dot gives the whole name, which is refused unless it
  // is itself a known ending. Case counts, so "OGG" is not found.
  const ending = file.name.split('.').at(-1)!
  const format = endings[ending]
  if (!format) throw new Refusal({ message: `Unsupported file format ${ending}`, param: 'file' })
  // The ending only says what to expect; the bytes must agree, so an Ogg recording named
  // "note.mp3" is refused.
  if (!isOneOf([format], recording)) {
    const message = 'The audio file could not be decoded or its format is not supported.'
    throw new Refusal({ message, param: 'file' })
  }
  return heard(recording, text => ({ text }))
}

const heard = (recording: Buffer, inForm: (text: string) => object): Question => ({
  kind: 'transcription',
  text: '',
  // Transcribing starts when this is called, not when the question is made.
  unscripted: () => transcribe(recording),
  inForm,
})

const hearingRequest = v.strictObject({ language: v.optional(v.string()), format: v.optional(v.string()), file })

/** xAI's ears. They know a recording by its bytes, and need the file as the last field. */
export function hearing({ body }: Incoming, { wording }: Dialect): Question {
  const { file, language = '', format } = readBody(hearingRequest, body, wording)
  // Looks at the body as it came, because the order of fields in the parsed result follows the
  // schema and not the sender.
  if (Object.keys(body as object).at(-1) !== 'file') throw new Refusal({ message: 'The file must be the last field.' })
  if (format && !language) throw new Refusal({ message: 'Formatting requires a language.' })
  const recording = Buffer.from(file.base64, 'base64')
  // No file name is consulted here. AAC is accepted and WebM is not, unlike in `endings`.
  if (!isOneOf(['ogg', 'wav', 'mp3', 'flac', 'aac', 'mp4'], recording)) {
    throw new Refusal({ message: 'Unsupported audio format.' })
  }
  // `duration` and `words` are fixed, whatever the recording holds; `language` repeats what was
  // asked.
  return heard(recording, text => ({ text, language, duration: 2, words: [] }))
}
