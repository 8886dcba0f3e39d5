/*
 * Reads a request of OpenAI's Responses API, checks it and hands back a question whose closures
 * put an answer into the API's form. The schema comes first, then the limits of the model, then
 * the parts of the last message, and last the earlier response that the request names. A
 * conversation is stored only when an answer is put into form, under the id of that new response.
 * The map that holds the conversations belongs to the module, so all requests share it, and age is
 * checked on look-up.
 */
import { randomBytes } from 'node:crypto'
import type OpenAI from 'openai'
import * as v from 'valibot'
import { DAY_MS } from '../../shared/units.ts'
import { answerTo, type SeenFile } from './conversation.ts'
import { checkLength, checkPictures, checkThinking, type Dialect, findModel, inSeconds } from './dialect.ts'
import { bytesOf, isOneOf } from './files.ts'
import type { Model } from './models.ts'
import { readBody } from './schema.ts'
import { type Incoming, type Question, Refusal } from './service.ts'
import { askedIn } from './understanding.ts'

/**
 * The `type` selects the one shape that a part is checked against, and a key outside that shape is
 * refused by its name.
 */
const part = v.variant('type', [
  v.strictObject({ type: v.literal('input_text'), text: v.string() }),
  v.strictObject({ type: v.literal('input_file'), filename: v.string(), file_data: v.string() }),
  v.strictObject({
    type: v.literal('input_image'),
    image_url: v.string(),
    detail: v.optional(v.picklist(['auto', 'low', 'high', 'original'])),
  }),
])
const message = v.strictObject({
  role: v.picklist(['user', 'assistant', 'system', 'developer']),
  content: v.array(part),
})
/**
 * The schema of `input` depends on what came, so a fault inside a message is reported with its own
 * path, such as `input[0].content[1].text`.
 */
const responsesRequest = v.strictObject({
  model: v.string(),
  input: v.lazy(input => (Array.isArray(input) ? v.array(message) : v.string())),
  instructions: v.optional(v.string()),
  previous_response_id: v.optional(v.string()),
  temperature: v.optional(v.number()),
  reasoning: v.optional(v.strictObject({ effort: v.optional(v.string()) })),
})

type ResponsesRequest = v.InferOutput<typeof responsesRequest>

/** The Responses API: a request can go on from an earlier response instead of repeating the conversation. */
export function responses(request: Incoming, dialect: Dialect): Question {
  const asked = readBody(responsesRequest, request.body, dialect.wording)
  const { input, instructions = '', reasoning, temperature } = asked
  const model = findModel('reply', asked.model, request, dialect)
  checkThinking(model, { effort: reasoning?.effort, temperature, field: 'reasoning.effort' }, dialect)

  // A plain string is treated as one text part. Of a list only the last message is taken apart,
  // and an empty list leaves no parts and an empty text.
  const parts =
    typeof input === 'string' ? [{ type: 'input_text' as const, text: input }] : (input.at(-1)?.content ?? [])
  const text = parts.flatMap(part => (part.type === 'input_text' ? part.text : [])).join('\n')
  const documents = parts.flatMap(part => (part.type === 'input_file' ? readDocument(part.file_data) : []))
  const pictures = parts.flatMap(part => (part.type === 'input_image' ? bytesOf(part.image_url) : []))
  checkPictures(pictures, model, dialect)

  const earlier = earlierTurns(asked.previous_response_id, model, request.at)
  // Earlier turns count towards the length: 10 letters kept and 5 new ones are checked as 15.
  const said = (earlier?.said ?? '') + text
  checkLength(said, dialect)
  // A model with efforts thinks unless it is told 'none'; leaving the effort out counts as
  // thinking.
  const thinks = Boolean(model.efforts) && reasoning?.effort !== 'none'
  // Each answer gets an entry of its own and leaves the earlier one untouched, so two requests can
  // go on from the same response. Thoughts stick: a turn with effort 'none' after one that thought
  // is still stored as having them.
  const responds = (content: Content[]) => {
    const response = responseOf(asked, content, request.at, thinks)
    const hasThoughts = thinks || Boolean(earlier?.hasThoughts)
    conversations.set(response.id, { at: request.at, said: said + JSON.stringify(content), hasThoughts })
    return response
  }
  const files: SeenFile[] = [
    ...pictures.map(bytes => ({ kind: 'picture' as const, bytes })),
    ...documents.map(bytes => ({ kind: 'document' as const, bytes })),
  ]
  // Scripts and the usual answer see only the newest text; `said` serves the length check and the
  // memory.
  return {
    kind: askedIn(instructions) ?? 'reply',
    text,
    unscripted: () => answerTo(text, instructions, files),
    inForm: text => responds(text ? [{ type: 'output_text', text, annotations: [] }] : []),
    declined: () => responds([{ type: 'refusal', refusal: "I'm sorry, I can't help with that." }]),
  }
}

type Content = OpenAI.Responses.ResponseOutputMessage['content'][number]

function responseOf(
  asked: ResponsesRequest,
  content: Content[],
  at: Date,
  thinks: boolean,
): Omit<OpenAI.Responses.Response, 'output_text'> {
  // One random id of 48 hex digits ties the response, its reasoning and its message together; only
  // the prefixes differ.
  const id = randomBytes(24).toString('hex')
  return {
    id: `resp_${id}`,
    object: 'response',
    access_programs: null,
    created_at: inSeconds(at),
    status: 'completed',
    error: null,
    incomplete_details: null,
    instructions: asked.instructions ?? null,
    metadata: {},
    model: asked.model,
    output: [
      ...(thinks ? [{ type: 'reasoning' as const, id: `rs_${id}`, summary: [] }] : []),
      { type: 'message', id: `msg_${id}`, role: 'assistant', status: 'completed', content },
    ],
    parallel_tool_calls: true,
    previous_response_id: asked.previous_response_id ?? null,
    temperature: asked.temperature ?? 1,
    tool_choice: 'auto',
    tools: [],
    top_p: 1,
  }
}

/** What the service keeps of a conversation up to one response. */
interface Conversation {
  at: Date
  said: string
  hasThoughts: boolean
}

/**
 * An age of exactly this length is already too old.
 */
const MEMORY_MS = 30 * DAY_MS
/** The conversations, by the id of their last response. */
const conversations = new Map<string, Conversation>()

/**
 * Without an id a conversation starts afresh. An unknown id and an expired one are refused in the
 * same words.
 */
function earlierTurns(id: string | undefined, { efforts }: Model, now: Date): Conversation | undefined {
  if (id === undefined) return undefined
  const conversation = conversations.get(id)
  if (!conversation || now.getTime() - conversation.at.getTime() >= MEMORY_MS) {
    throw new Refusal({
      message: `Previous response with id '${id}' not found.`,
      param: 'previous_response_id',
      code: 'previous_response_not_found',
    })
  }
  // Tells a model without efforts from one that can take over the stored reasoning.
  if (conversation.hasThoughts && !efforts) {
    const message = 'Reasoning input items can only be provided to a reasoning or computer use model.'
    throw new Refusal({ message, param: 'input' })
  }
  return conversation
}

const DOCUMENT_LIMIT = 50 * 2 ** 20

function readDocument(address: string): Buffer {
  const file = bytesOf(address)
  const isTooLarge = file.length > DOCUMENT_LIMIT
  // The bytes decide, not the type that the data URL claims. An oversized file is refused for its
  // size whatever it contains.
  if (!isTooLarge && isOneOf(['pdf'], file)) return file
  const message = isTooLarge
    ? `The file is too large: ${file.length} of at most ${DOCUMENT_LIMIT} bytes.`
    : "Invalid 'file_data': expected a Base64 data URL with a PDF document."
  throw new Refusal({ message, param: 'input', code: 'invalid_value' })
}
