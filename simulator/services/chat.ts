/*
 * Turns a chat completion request into a Question: what was asked, and how to word an answer, a
 * cut answer or a refusal. The body is read by the dialect's schema, then the model, the thinking
 * options, the length and the pictures are checked in turn, each check throwing on its own fault.
 * Only the last message is answered, with the first system message as its instructions. The answer
 * itself is made later, when one of the returned functions is called.
 */
import { randomBytes } from 'node:crypto'
import type OpenAI from 'openai'
import * as v from 'valibot'
import { answerTo } from './conversation.ts'
import { checkLength, checkPictures, checkThinking, type Dialect, findModel, inSeconds } from './dialect.ts'
import { bytesOf } from './files.ts'
import { readBody } from './schema.ts'
import { cut, type Incoming, type Question } from './service.ts'
import { askedIn } from './understanding.ts'

export interface ChatRequest {
  model: string
  messages: { role: string; content: string | Part[] }[]
  temperature?: number
  reasoning_effort?: string
  max_completion_tokens?: number
}

type Part = { type: 'text'; text: string } | { type: 'image_url'; image_url: { url: string } }

const text = v.strictObject({ type: v.literal('text'), text: v.string() })
const picture = v.strictObject({
  type: v.literal('image_url'),
  image_url: v.strictObject({ url: v.string(), detail: v.optional(v.picklist(['auto', 'low', 'high'])) }),
})

/** `words` is what a message in one piece may say. */
const chatRequest = (words: v.GenericSchema<unknown, string>): v.GenericSchema<unknown, ChatRequest> => {
  // The type field decides which of the two shapes a part is checked against.
  const parts = v.array(v.variant('type', [text, picture]))
  const message = v.strictObject({
    role: v.picklist(['system', 'user', 'assistant']),
    content: v.lazy(input => (Array.isArray(input) ? parts : words)),
  })
  return v.strictObject({
    model: v.string(),
    messages: v.pipe(v.array(message), v.minLength(1, "Invalid 'messages': empty array.")),
    temperature: v.optional(v.pipe(v.number(), v.minValue(0), v.maxValue(2))),
    reasoning_effort: v.optional(v.string()),
    max_completion_tokens: v.optional(v.pipe(v.number(), v.minValue(1))),
  })
}

/**
 * The two differ in one point: an empty text as a message passes for openai and is refused for
 * xai.
 */
export const chatRequests = {
  openai: chatRequest(v.string()),
  xai: chatRequest(v.pipe(v.string(), v.nonEmpty('Each message must have at least one content element.'))),
}

/** Chat completions: every request brings the whole conversation. */
export function chat(request: Incoming, dialect: Dialect): Question {
  const asked = readBody(dialect.chatRequest, request.body, dialect.wording)
  const model = findModel('reply', asked.model, request, dialect)
  const thinking = { effort: asked.reasoning_effort, temperature: asked.temperature, field: 'reasoning_effort' }
  checkThinking(model, thinking, dialect)
  // Counts the text of the whole conversation, not just that of the last message.
  checkLength(asked.messages.map(({ content }) => textOf(content)).join(''), dialect)

  // There is a last message because the schema refuses an empty list.
  const { content } = asked.messages.at(-1)!
  const text = textOf(content)
  // An address that is not Base64 data gives an empty buffer. It has no known signature, so
  // checkPictures refuses the request instead of passing over the picture.
  const pictures = partsOf(content).flatMap(part => (part.type === 'image_url' ? bytesOf(part.image_url.url) : []))
  checkPictures(pictures, model, dialect)

  // Without a system message the instructions are empty.
  const instructions = textOf(asked.messages.find(({ role }) => role === 'system')?.content ?? '')
  const completion = completionOf(asked.model, request.at)
  return {
    kind: askedIn(instructions) ?? 'reply',
    text,
    // A function, so that no reply is worked out unless it is wanted.
    unscripted: () =>
      answerTo(
        text,
        instructions,
        pictures.map(bytes => ({ kind: 'picture', bytes })),
      ),
    inForm(answer) {
      // If cut has shortened the answer, the two texts differ and the reply says it stopped for
      // length.
      const content = cut(answer, asked.max_completion_tokens)
      return completion({ content, refusal: null }, content === answer ? 'stop' : 'length')
    },
    declined: () => completion({ content: null, refusal: "I'm sorry, I can't help with that." }, 'stop'),
  }
}

type Content = ChatRequest['messages'][number]['content']

const partsOf = (content: Content): Part[] =>
  typeof content === 'string' ? [{ type: 'text', text: content }] : content

/**
 * Pictures are left out and the pieces of text are joined by line breaks.
 */
const textOf = (content: Content) =>
  partsOf(content)
    .flatMap(part => (part.type === 'text' ? part.text : []))
    .join('\n')

/**
 * Takes the model and the time first, so that an answer and a refusal share them and differ in
 * message and finish reason.
 */
const completionOf =
  (model: string, at: Date) =>
  (
    said: Pick<OpenAI.ChatCompletionMessage, 'content' | 'refusal'>,
    finish_reason: 'stop' | 'length',
  ): OpenAI.ChatCompletion => ({
    id: `chatcmpl-${randomBytes(12).toString('hex')}`,
    object: 'chat.completion',
    created: inSeconds(at),
    model,
    choices: [{ index: 0, message: { role: 'assistant', ...said }, logprobs: null, finish_reason }],
  })
