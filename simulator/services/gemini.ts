/*
 * Imitates Gemini's generateContent endpoint: a request is checked step by step and becomes a
 * Question, or a Refusal is thrown at the first step that fails. The Question carries the prompt's
 * text and kind, together with functions that make an answer without a script and wrap an answer
 * in Gemini's response shape. Those functions close over the model and configuration that were
 * already checked. Errors get their body from errorBody, which turns the HTTP status into Google's
 * status word.
 */
import { randomUUID } from 'node:crypto'
import * as v from 'valibot'
import { speechAsWav } from './audio.ts'
import { answerTo, type SeenFile, transcribe } from './conversation.ts'
import { type Format, isOneOf } from './files.ts'
import { isRetired, type Model, models } from './models.ts'
import { paint } from './picture.ts'
import { readBody, type Wording } from './schema.ts'
import {
  cut,
  type Fault,
  type Incoming,
  isValidKey,
  type Question,
  Refusal,
  type Service,
  tokensIn,
} from './service.ts'
import { askedIn } from './understanding.ts'

/**
 * The pieces are joined and then split at single spaces, so each piece but the last has to end in
 * a space; otherwise two names would merge into one.
 */
const voices =
  'Zephyr Puck Charon Kore Fenrir Leda Orus Aoede Callirrhoe Autonoe Enceladus Iapetus Umbriel Algieba Despina ' +
  'Erinome Algenib Rasalgethi Laomedeia Achernar Alnilam Schedar Gacrux Pulcherrima Achird Zubenelgenubi ' +
  'Vindemiatrix Sadachbia Sadaltager Sulafat'

const optional = v.optional
/**
 * Strict objects make a part either text or inline data; one with both keys fits neither form and
 * is refused.
 */
const part = v.union([
  v.strictObject({ text: v.string() }),
  v.strictObject({ inlineData: v.strictObject({ mimeType: v.string(), data: v.string() }) }),
])
const content = v.strictObject({ role: optional(v.picklist(['user', 'model'])), parts: v.array(part) })
const voiceName = v.picklist(voices.split(' '), ({ received }) => `Voice name ${received} is not supported.`)
const generationConfig = v.strictObject({
  temperature: optional(v.number()),
  topP: optional(v.number()),
  topK: optional(v.number()),
  maxOutputTokens: optional(v.number()),
  responseMimeType: optional(v.string()),
  responseModalities: optional(v.array(v.picklist(['TEXT', 'IMAGE', 'AUDIO']))),
  speechConfig: optional(
    v.strictObject({
      voiceConfig: v.strictObject({ prebuiltVoiceConfig: v.strictObject({ voiceName }) }),
      languageCode: optional(v.string()),
    }),
  ),
  thinkingConfig: optional(v.strictObject({ thinkingLevel: optional(v.string()) })),
})
/**
 * The default {} lets later steps destructure the configuration when a request sends none, and
 * nonEmpty is what makes it sound to take the last turn without a check.
 */
const generateContentRequest = v.strictObject({
  contents: v.pipe(v.array(content), v.nonEmpty('* GenerateContentRequest.contents: contents is not specified')),
  systemInstruction: optional(content),
  safetySettings: optional(v.array(v.strictObject({ category: v.string(), threshold: v.string() }))),
  generationConfig: optional(generationConfig, {}),
})
type Configuration = v.InferOutput<typeof generationConfig>

const wording: Wording = {
  missing: field => ({ message: `* GenerateContentRequest.${field}: required field is not set` }),
  unknown: field => ({ message: `Invalid JSON payload received. Unknown name "${field}": Cannot find field.` }),
  wrongType: (field, _expected, received) => ({ message: `Invalid value at '${field}', ${received}` }),
}

const refusal = (message: string, status = 400) => new Refusal({ status, message })

const wrongKey = new Refusal({ message: 'API key not valid. Please pass a valid API key.', code: 'API_KEY_INVALID' })

const REQUEST_LIMIT = 100 * 2 ** 20
/**
 * Applies to a model that sets no mostTokens of its own; it is 2^20 - 1.
 */
const MOST_TOKENS = 1_048_575

/**
 * The order decides which error a request with several faults gets: key, model, size, body,
 * configuration, contents. Files are decoded here too, so a bad one is refused before any answer
 * is made.
 */
function read(request: Incoming): Question {
  checkKey(request.headers['x-goog-api-key'])
  const [name, model] = findModel(request)
  if (request.size > REQUEST_LIMIT) throw refusal(`Request payload size exceeds the limit: ${REQUEST_LIMIT} bytes.`)
  const { contents, systemInstruction, generationConfig } = readBody(generateContentRequest, request.body, wording)
  checkConfiguration(model, generationConfig)
  checkContents(model, contents)

  // Only the last turn supplies the text and files; earlier turns matter here just for the token
  // count.
  const { parts } = contents.at(-1)!
  const text = textOf(parts)
  const files = parts.flatMap(part => ('inlineData' in part ? readFile(part.inlineData) : []))
  const recording = files.find(({ kind }) => kind === 'recording')
  const instructions = textOf(systemInstruction?.parts ?? [])
  // A recording wins over whatever the instructions ask for; without one, askedIn decides, and
  // what the model serves is the fallback.
  return {
    kind: recording ? 'transcription' : (askedIn(instructions) ?? model.serves),
    text,
    // A model that does not serve replies gets the prompt itself back, which partsOf then turns
    // into sound or a picture. The cast to SeenFile[] holds because a request with a recording has
    // returned by then.
    unscripted() {
      if (model.serves !== 'reply') return text
      if (recording) return transcribe(recording.bytes)
      return answerTo(text, instructions, files as SeenFile[])
    },
    inForm: answer => ({
      candidates: [candidate(answer, model, generationConfig)],
      modelVersion: name,
      responseId: randomUUID(),
    }),
    declined: () => ({ promptFeedback: { blockReason: 'PROHIBITED_CONTENT' }, modelVersion: name }),
  }
}

type Part = v.InferOutput<typeof part>
const textOf = (parts: Part[]) => parts.flatMap(part => ('text' in part ? part.text : [])).join('\n')

function checkKey(key: string | string[] | undefined): void {
  if (!key) throw refusal("Method doesn't allow unregistered callers. Please use API Key to call this API.", 403)
  if (!isValidKey(String(key))) throw wrongKey
}

/**
 * A path such as /v1beta/models/NAME:generateContent yields v1beta, the name and the method. One
 * that does not match leaves the name empty and the method undefined, which ends in the same 404
 * as an unknown model.
 */
function findModel({ path, at }: Incoming): [name: string, Model] {
  const [, version, name = '', method] = /^\/(v1\w*)\/models\/([^:]+):(\w+)$/.exec(path) ?? []
  const model = models.gemini[name]
  if (!model || method !== 'generateContent') {
    throw refusal(`models/${name} is not found for API version ${version}, or is not supported for ${method}.`, 404)
  }
  if (isRetired(model, at)) throw refusal(`This model models/${name} is no longer available.`, 404)
  if (model.isClosed) throw refusal(`This model models/${name} is no longer available to new users.`, 404)
  return [name, model]
}

/**
 * Keyed by what a model serves. A new kind needs a row here and in partsOf, as both are read with
 * a non-null assertion.
 */
const modalities: Record<string, string[]> = { reply: ['TEXT'], speech: ['AUDIO'], drawing: ['IMAGE', 'TEXT'] }

function checkConfiguration({ serves, efforts }: Model, { responseModalities, thinkingConfig }: Configuration): void {
  const level = thinkingConfig?.thinkingLevel
  if (level && !efforts?.includes(level)) throw refusal(`Thinking level ${level} is not supported for this model.`)
  // With no modalities given, a drawing model counts as asked for IMAGE and the others for TEXT. A
  // speech model therefore has to be asked for AUDIO explicitly, as TEXT is not in its row.
  const asked = responseModalities ?? [serves === 'drawing' ? 'IMAGE' : 'TEXT']
  if (!asked.every(modality => modalities[serves]!.includes(modality))) {
    throw refusal(
      `The requested combination of response modalities (${asked.join(', ')}) is not supported by the model.`,
    )
  }
}

/**
 * Counts the text of all turns, but neither inline files nor the system instruction. A last turn
 * without a role passes as the user's.
 */
function checkContents({ mostTokens = MOST_TOKENS }: Model, contents: v.InferOutput<typeof content>[]): void {
  if (contents.at(-1)!.role === 'model') throw refusal('Please ensure that the last turn is of the user.')
  const tokens = Math.ceil(tokensIn(contents.map(({ parts }) => textOf(parts)).join('')))
  if (tokens > mostTokens) {
    throw refusal(`The input token count (${tokens}) exceeds the maximum number of tokens allowed (${mostTokens}).`)
  }
}

type FileKind = 'recording' | SeenFile['kind']

/** What each type that a file can be declared as stands for. */
const fileTypes: Record<string, [FileKind, Format]> = {
  'image/png': ['picture', 'png'],
  'image/jpeg': ['picture', 'jpeg'],
  'image/webp': ['picture', 'webp'],
  'audio/wav': ['recording', 'wav'],
  'audio/mp3': ['recording', 'mp3'],
  'audio/aac': ['recording', 'aac'],
  'audio/ogg': ['recording', 'ogg'],
  'audio/flac': ['recording', 'flac'],
  'video/mp4': ['video', 'mp4'],
  'video/webm': ['video', 'webm'],
  'application/pdf': ['document', 'pdf'],
}

/**
 * The declared type picks the expected format and the decoded bytes have to match it, so PNG data
 * declared as image/jpeg is refused. Decoding base64 does not throw on bad characters.
 */
function readFile({ mimeType, data }: { mimeType: string; data: string }): { kind: FileKind; bytes: Buffer } {
  const [kind, format] = fileTypes[mimeType] ?? []
  if (!kind || !format) throw refusal(`Unsupported MIME type: ${mimeType}`)
  const bytes = Buffer.from(data, 'base64')
  if (isOneOf([format], bytes)) return { kind, bytes }
  throw refusal(kind === 'document' ? 'The document has no pages.' : `Unable to process input ${kind}.`)
}

/** What a model that thinks uses up before its first word: thoughts count as output. */
const thoughtTokens: Record<string, number> = { MINIMAL: 0, LOW: 250, MEDIUM: 2500, HIGH: 5000 }

/**
 * Thoughts are taken from the output limit first: with maxOutputTokens 1000, LOW leaves 1000 - 250
 * = 750 for cut, and HIGH gives -4000. Without a limit, Infinity stays Infinity. Each level that a
 * model accepts needs a row in thoughtTokens, or the limit becomes NaN.
 */
function candidate(answer: string, model: Model, { maxOutputTokens, thinkingConfig }: Configuration) {
  const thoughts = thoughtTokens[thinkingConfig?.thinkingLevel ?? model.usualEffort ?? 'MINIMAL']!
  const text = cut(answer, (maxOutputTokens ?? Infinity) - thoughts)
  // Spreading an empty string adds nothing, so an empty text gives content with a role and no
  // parts.
  const content = { role: 'model', ...(text && { parts: partsOf[model.serves]!(text) }) }
  if (!text && model.serves !== 'reply') return { index: 0, content, finishReason: 'OTHER' }
  return { index: 0, content, finishReason: text === answer ? 'STOP' : 'MAX_TOKENS' }
}

const inlineData = (mimeType: string, bytes: Buffer) => ({ inlineData: { mimeType, data: bytes.toString('base64') } })

const partsOf: Record<string, (answer: string) => object[]> = {
  reply: text => [{ text }],
  speech: text => [inlineData('audio/wav', speechAsWav(text))],
  drawing: description => [{ text: 'Aqui está a imagem:' }, inlineData('image/png', paint(description))],
}

const statuses: Record<number, string> = {
  400: 'INVALID_ARGUMENT',
  402: 'RESOURCE_EXHAUSTED',
  403: 'PERMISSION_DENIED',
  404: 'NOT_FOUND',
  429: 'RESOURCE_EXHAUSTED',
  500: 'INTERNAL',
  503: 'UNAVAILABLE',
  504: 'DEADLINE_EXCEEDED',
}

/**
 * Each detail appears only if the fault has it: a retryAfter of 30 becomes "30s", and 0 gives no
 * RetryInfo.
 */
const detailsOf = ({ code, retryAfter }: Fault) => [
  ...(code ? [{ '@type': 'type.googleapis.com/google.rpc.ErrorInfo', reason: code }] : []),
  ...(retryAfter ? [{ '@type': 'type.googleapis.com/google.rpc.RetryInfo', retryDelay: `${retryAfter}s` }] : []),
]

export const gemini: Service = {
  read,
  failures: {
    402: { message: 'Your prepayment credits are depleted.' },
    429: { message: 'You exceeded your current quota, please check your plan and billing details.' },
    500: { message: 'An internal error has occurred. Please retry.' },
    503: { message: 'The model is overloaded. Please try again later.' },
  },
  errorBody: ({ status, message, fault }) => ({
    error: { code: status, message, status: statuses[status] ?? 'UNKNOWN', details: detailsOf(fault) },
  }),
}
