import { chat, chatRequests } from './chat.ts'
import type { Dialect } from './dialect.ts'
import { models } from './models.ts'
import { responses } from './responses.ts'
import type { Wording } from './schema.ts'
import { type Fault, isValidKey, Refusal, type Service } from './service.ts'
import { hearing, speech, transcription } from './voice.ts'

export const openaiWording: Wording = {
  missing: param => ({
    message: `Missing required parameter: '${param}'.`,
    param,
    code: 'missing_required_parameter',
  }),
  unknown: param => ({ message: `Unknown parameter: '${param}'.`, param, code: 'unknown_parameter' }),
  wrongType: (param, expected, received) => ({
    message: `Invalid value for '${param}': expected ${expected}, but got ${received} instead.`,
    param,
    code: 'invalid_value',
  }),
}

const openaiDialect: Dialect = {
  models: models.openai,
  endpoints: {
    'POST /v1/responses': responses,
    'POST /v1/chat/completions': chat,
    'POST /v1/audio/speech': speech,
    'POST /v1/audio/transcriptions': transcription,
  },
  chatRequest: chatRequests.openai,
  wording: openaiWording,
  noKey: { status: 401, message: "You didn't provide an API key." },
  wrongKey: key => ({ status: 401, message: `Incorrect API key provided: ${key}.`, code: 'invalid_api_key' }),
  unknownModel: (name, path) => ({
    ...(path === '/v1/responses'
      ? { message: `The requested model '${name}' does not exist.`, param: 'model' }
      : { status: 404, message: `The model \`${name}\` does not exist or you do not have access to it.` }),
    code: 'model_not_found',
  }),
  retiredModel: name => ({
    status: 404,
    message: `The model \`${name}\` has been deprecated.`,
    code: 'model_not_found',
  }),
  pictures: ['png', 'jpeg', 'webp', 'gif'],
  unreadablePicture: {
    message: "You uploaded an unsupported image. Please use one of: ['png', 'jpeg', 'gif', 'webp'].",
    code: 'invalid_image_format',
  },
  mostTokens: 400_000,
  tooLong: {
    message: 'Your input exceeds the context window of this model. Please adjust your input and try again.',
    param: 'input',
    code: 'context_length_exceeded',
  },
  failures: {
    401: { message: 'Incorrect API key provided.', code: 'invalid_api_key' },
    402: {
      status: 429,
      message: 'You exceeded your current quota, please check your plan and billing details.',
      type: 'insufficient_quota',
      code: 'insufficient_quota',
    },
    429: {
      message: 'Rate limit reached for gpt-6-luna on requests per min (RPM): Limit 500, Used 500, Requested 1.',
      type: 'requests',
      code: 'rate_limit_exceeded',
    },
    500: { message: 'The server had an error while processing your request. Sorry about that!', type: 'server_error' },
    503: {
      message: 'Our servers are currently overloaded. Please try again later.',
      type: 'service_unavailable_error',
      code: 'server_is_overloaded',
    },
  },
  errorHeaders: ({ fault: { retryAfter } }) => (retryAfter ? { 'retry-after': String(retryAfter) } : {}),
  errorBody: ({ fault: { message, type = 'invalid_request_error', param = null, code = null } }) => ({
    error: { message, type, param, code },
  }),
}

const reasons: Record<number, string> = {
  400: 'Client specified an invalid argument',
  401: 'Unauthenticated',
  404: 'Some requested entity was not found',
  429: 'Some resource has been exhausted',
}

const xaiDialect: Dialect = {
  models: models.xai,
  endpoints: {
    'POST /v1/chat/completions': chat,
    'POST /v1/stt': hearing,
  },
  chatRequest: chatRequests.xai,
  thinksAtAnyTemperature: true,
  wording: {
    missing: field => unreadable(`missing field \`${field}\``),
    unknown: field => unreadable(`unknown field \`${field}\``),
    wrongType: (field, expected, received) => unreadable(`${field}: invalid type: ${received}, expected ${expected}`),
  },
  noKey: { status: 401, message: 'No API key was provided.' },
  wrongKey: key => ({ message: `Incorrect API key provided: ${key}. You can obtain an API key from the console.` }),
  unknownModel: name => ({
    status: 404,
    message: `The model ${name} does not exist or your team does not have access to it.`,
  }),
  pictures: ['png', 'jpeg', 'webp'],
  unreadablePicture: { message: 'Image inputs are not supported by this model, or the image could not be read.' },
  mostTokens: 256_000,
  tooLong: { message: "This model's maximum prompt length is 256000 but the request contains more tokens." },
  failures: {
    402: {
      status: 429,
      message: 'Your team has either used all available credits or reached its monthly spending limit.',
    },
    429: { message: 'Too many requests for team 1f3a. Requests per second (actual/limit): 61/60' },
  },
  errorBody: ({ status, message }) => ({
    code: reasons[status] ?? 'The service is currently unavailable',
    error: message,
  }),
}

function unreadable(problem: string): Fault {
  return { status: 422, message: `Failed to deserialize the JSON body into the target type: ${problem}` }
}

const speaking = (dialect: Dialect): Service => ({
  ...dialect,
  read(request) {
    const [, key] = /^Bearer (\S+)/.exec(request.headers.authorization ?? '') ?? []
    if (!key) throw new Refusal(dialect.noKey)
    if (!isValidKey(key)) throw new Refusal(dialect.wrongKey(`${key.slice(0, 3)}***${key.slice(-2)}`))
    const endpoint = dialect.endpoints[`${request.method} ${request.path}`]
    if (!endpoint) throw new Refusal({ status: 404, message: `Invalid URL (${request.method} ${request.path})` })
    return endpoint(request, dialect)
  },
})

export const openai = speaking(openaiDialect)
export const xai = speaking(xaiDialect)
