import type { OpenAI } from 'openai'
import { models, thinking } from '../../../../shared/models.ts'
import { config } from '../../../config.ts'
import { settings } from '../../../state.ts'
import { openaiClient, type patientFetch, READING_TIMEOUT_MS, timeoutFor } from '../clients.ts'
import { watchedFetch } from '../health.ts'
import { send } from '../requests.ts'

/** How the instance's owner wants OpenAI's models to answer. */
export function getContextConfig(instanceId: string) {
  const { OPENAI_AI_MODEL, OPENAI_TEMPERATURE } = settings.get(instanceId)!
  return {
    DEFAULT_MODEL: OPENAI_AI_MODEL || models.GPT.initial,
    DEFAULT_TEMPERATURE: Number(OPENAI_TEMPERATURE) || 0.7,
  }
}

export const clientOf = (instanceId: string, fetch?: typeof patientFetch): Promise<OpenAI> =>
  openaiClient(settings.get(instanceId)!.OPENAI_KEY, config.PEXARO_OPENAI_URL, fetch)

/** For the models that answer chats: only they show whether the assistant can. */
const chatClientOf = (instanceId: string) => clientOf(instanceId, watchedFetch('GPT', instanceId))

type ResponseRequest = OpenAI.Responses.ResponseCreateParamsNonStreaming & { model: string }

export async function respond(instanceId: string, request: ResponseRequest): Promise<OpenAI.Responses.Response> {
  const client = await chatClientOf(instanceId)
  const timeout = typeof request.input === 'string' ? timeoutFor(request.input) : READING_TIMEOUT_MS
  return send(
    request,
    request => client.responses.create(request, { timeout }),
    withoutThinking({ reasoning: { effort: 'none' } }),
  )
}

/** Has a picture read; gives what the model says about it. */
export async function look(instanceId: string, picture: Buffer, question: string): Promise<string> {
  const { DEFAULT_MODEL, DEFAULT_TEMPERATURE } = getContextConfig(instanceId)
  const client = await chatClientOf(instanceId)
  const url = `data:image/jpeg;base64,${picture.toString('base64')}`
  const request: OpenAI.ChatCompletionCreateParamsNonStreaming = {
    model: DEFAULT_MODEL,
    messages: [
      {
        role: 'user',
        content: [
          { type: 'text', text: question },
          { type: 'image_url', image_url: { url } },
        ],
      },
    ],
    temperature: DEFAULT_TEMPERATURE,
  }
  const { choices } = await send(
    request,
    request => client.chat.completions.create(request, { timeout: READING_TIMEOUT_MS }),
    withoutThinking({ reasoning_effort: 'none' }),
  )
  return choices[0]!.message.content ?? ''
}

/** A model that thinks takes a temperature only with the order not to think, which not every one can be given. */
const withoutThinking =
  <Order extends object>(order: Order) =>
  <Request extends { model: string; temperature?: number | null }>(request: Request): Request => {
    const thinks = thinking[request.model]
    if (thinks === 'always') return { ...request, temperature: undefined }
    return thinks ? { ...request, ...order } : request
  }

export function extractResponseText({ output_text, output }: OpenAI.Responses.Response): string | null {
  if (output_text) return output_text
  const pieces = output.flatMap(item => (item.type === 'message' ? item.content : []))
  return pieces.flatMap(piece => ('text' in piece && piece.text) || []).at(0) ?? null
}
