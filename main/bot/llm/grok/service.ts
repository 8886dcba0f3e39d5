import type { OpenAI } from 'openai'
import { models, specialists } from '../../../../shared/models.ts'
import { config } from '../../../config.ts'
import { settings } from '../../../state.ts'
import { openaiClient, READING_TIMEOUT_MS, timeoutFor } from '../clients.ts'
import { watchedFetch } from '../health.ts'
import { send } from '../requests.ts'
import type { GrokChatSession } from './conversations.ts'

/** Has a conversation's next words answered. */
export function answerWords(
  instanceId: string,
  conversation: GrokChatSession,
  words: string,
  { model, max_tokens }: Partial<ChatRequest> = {},
) {
  const request: ChatRequest = {
    model: model || settings.get(instanceId)!.GROK_MODEL || models.GROK.initial,
    messages: [...conversation, { role: 'user', content: words }],
    temperature: 0.7,
    max_tokens,
  }
  return complete(instanceId, request, timeoutFor(words))
}

/** Has a picture answered that comes next in a conversation. */
export function answerPicture(instanceId: string, conversation: GrokChatSession, picture: Buffer, question: string) {
  const url = `data:image/jpeg;base64,${picture.toString('base64')}`
  const part: Part = { type: 'image_url', image_url: { url, detail: 'high' } }
  return answerFile(instanceId, conversation, specialists.GROK.imageReading, part, question)
}

/** The same for a recording. */
export function answerRecording(instanceId: string, conversation: GrokChatSession, sound: Buffer, question: string) {
  // This service takes files in a form that the library does not know.
  const part = { type: 'file', file: { value: sound.toString('base64'), mimeType: 'audio/wav' } } as Part
  return answerFile(instanceId, conversation, specialists.GROK.transcription, part, question)
}

type Part = OpenAI.ChatCompletionContentPart

function answerFile(instanceId: string, conversation: GrokChatSession, model: string, file: Part, question: string) {
  const request: ChatRequest = {
    model,
    messages: [...conversation, { role: 'user', content: [file, { type: 'text', text: question }] }],
    max_tokens: answerLimit(instanceId),
  }
  return complete(instanceId, request, READING_TIMEOUT_MS)
}

/** How many tokens an answer may have. */
export const answerLimit = (instanceId: string): number => Number(settings.get(instanceId)!.GROK_TOKENS) || 1000

type ChatRequest = OpenAI.ChatCompletionCreateParamsNonStreaming

async function complete(instanceId: string, request: ChatRequest, timeout: number): Promise<string | undefined> {
  const { GROK_API_KEY } = settings.get(instanceId)!
  const xai = await openaiClient(GROK_API_KEY, config.PEXARO_XAI_URL, watchedFetch('GROK', instanceId))
  const { choices } = await send(request, request => xai.chat.completions.create(request, { timeout }))
  return choices[0]!.message.content ?? undefined
}

/** Logs why something failed; whoever waits for it learns only that it did. */
export async function orFail<T>(problem: string, work: () => Promise<T>): Promise<T> {
  try {
    return await work()
  } catch (error) {
    console.error(`❌ ${problem}. Error:`, error)
    throw new Error(problem)
  }
}
