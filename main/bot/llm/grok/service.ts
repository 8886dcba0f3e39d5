import type { OpenAI } from 'openai'
import { models, specialists } from '../../../../shared/models.ts'
import { config } from '../../../config.ts'
import { settings } from '../../../state.ts'
import { openaiClient, READING_TIMEOUT_MS, timeoutFor } from '../clients.ts'
import { send } from '../requests.ts'
import type { GrokChatSession } from './conversations.ts'

/** Has a conversation's next words answered. */
export function answerWords(instanceId: string, conversation: GrokChatSession, words: string, model?: string) {
  const request: ChatRequest = {
    model: model || settings.get(instanceId)!.GROK_MODEL || models.GROK.initial,
    messages: [...conversation, { role: 'user', content: words }],
    temperature: 0.7,
  }
  return complete(instanceId, request, timeoutFor(words))
}

/** Has a picture answered that comes next in a conversation. */
export function answerPicture(instanceId: string, conversation: GrokChatSession, picture: Buffer, question: string) {
  const url = `data:image/jpeg;base64,${picture.toString('base64')}`
  const content: OpenAI.ChatCompletionContentPart[] = [
    { type: 'image_url', image_url: { url, detail: 'high' } },
    { type: 'text', text: question },
  ]
  const request: ChatRequest = {
    model: specialists.GROK.imageReading,
    messages: [...conversation, { role: 'user', content }],
    max_tokens: Number(settings.get(instanceId)!.GROK_TOKENS) || 1000,
  }
  return complete(instanceId, request, READING_TIMEOUT_MS)
}

type ChatRequest = OpenAI.ChatCompletionCreateParamsNonStreaming

async function complete(instanceId: string, request: ChatRequest, timeout: number): Promise<string | undefined> {
  const xai = await openaiClient(settings.get(instanceId)!.GROK_API_KEY, config.PEXARO_XAI_URL)
  const { choices } = await send(request, request => xai.chat.completions.create(request, { timeout }))
  return choices[0]!.message.content ?? undefined
}
