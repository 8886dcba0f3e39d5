import { randomBytes } from 'node:crypto'
import type OpenAI from 'openai'
import * as v from 'valibot'
import { aboutFile, converse, transcribe } from './conversation.ts'
import { checkThinking, type Dialect, findModel, inSeconds } from './dialect.ts'
import { bytesOf, isReadable } from './files.ts'
import { readBody } from './schema.ts'
import { cut, type Incoming, type Question, Refusal } from './service.ts'

export interface ChatRequest {
  model: string
  messages: { role: string; content: string | Part[] }[]
  temperature?: number
  reasoning_effort?: string
  max_tokens?: number
}

type Part =
  | { type: 'text'; text: string }
  | { type: 'image_url'; image_url: { url: string } }
  | { type: 'file'; file: { value: string } }

const text = v.strictObject({ type: v.literal('text'), text: v.string() })
const picture = v.strictObject({
  type: v.literal('image_url'),
  image_url: v.strictObject({ url: v.string(), detail: v.optional(v.picklist(['auto', 'low', 'high'])) }),
})
const recording = v.strictObject({
  type: v.literal('file'),
  file: v.strictObject({ value: v.string(), mimeType: v.string() }),
})

const fields = <Message extends v.GenericSchema>(message: Message) => ({
  model: v.string(),
  messages: v.pipe(v.array(message), v.minLength(1, "Invalid 'messages': empty array.")),
  temperature: v.optional(v.number()),
})
const message = (words: v.GenericSchema<unknown, string>, part: v.GenericSchema<unknown, Part>) =>
  v.strictObject({
    role: v.picklist(['system', 'user', 'assistant']),
    content: v.lazy(input => (Array.isArray(input) ? v.array(part) : words)),
  })

export const chatRequests: Record<'openai' | 'xai', v.GenericSchema<unknown, ChatRequest>> = {
  openai: v.strictObject({
    ...fields(message(v.string(), v.variant('type', [text, picture]))),
    reasoning_effort: v.optional(v.string()),
  }),
  xai: v.strictObject({
    ...fields(
      message(
        v.pipe(v.string(), v.nonEmpty('Each message must have at least one content element.')),
        v.variant('type', [text, picture, recording]),
      ),
    ),
    max_tokens: v.optional(v.pipe(v.number(), v.minValue(1, 'max_tokens must be greater than 0.'))),
  }),
}

/** Chat completions: every request brings the whole conversation. */
export function chat(request: Incoming, dialect: Dialect): Question {
  const asked = readBody(dialect.chatRequest, request.body, dialect.wording)
  const model = findModel('reply', asked.model, request, dialect)
  checkThinking(model, 'reasoning_effort', asked.reasoning_effort, asked.temperature)

  const { content } = asked.messages.at(-1)!
  const parts = typeof content === 'string' ? [{ type: 'text' as const, text: content }] : content
  const text = parts.flatMap(part => (part.type === 'text' ? part.text : [])).join('\n')
  const pictures = parts.flatMap(part => (part.type === 'image_url' ? bytesOf(part.image_url.url) : []))
  const [recording] = parts.flatMap(part => (part.type === 'file' ? Buffer.from(part.file.value, 'base64') : []))
  if (pictures.some(file => !model.readsPictures || !isReadable('picture', file))) {
    throw new Refusal(dialect.unreadablePicture)
  }

  const system = asked.messages.find(({ role }) => role === 'system')?.content
  return {
    kind: recording ? 'transcription' : 'reply',
    text,
    unscripted() {
      if (recording) return transcribe(recording)
      return pictures.length > 0 ? aboutFile.picture : converse(text, typeof system === 'string' ? system : undefined)
    },
    inForm: answer => completion(cut(answer, asked.max_tokens), asked.model, request.at),
  }
}

const completion = (content: string, model: string, at: Date): OpenAI.ChatCompletion => ({
  id: `chatcmpl-${randomBytes(12).toString('hex')}`,
  object: 'chat.completion',
  created: inSeconds(at),
  model,
  choices: [
    { index: 0, message: { role: 'assistant', content, refusal: null }, logprobs: null, finish_reason: 'stop' },
  ],
})
