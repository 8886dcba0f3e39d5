import { settings } from '../../../state.ts'
import { formatMessageForAI } from '../../util/index.ts'
import { apologies } from '../apologies.ts'
import type { ChatMessage, Question } from '../engine.ts'
import { createSessions, inConversation } from '../sessions.ts'
import { extractResponseText, getContextConfig, respond } from './service.ts'

/** The id of each chat's last response: the service keeps the conversations and goes on from there. */
const activeChats = createSessions<string>()

export async function clearActiveChatsOpenAI(instanceId: string): Promise<void> {
  activeChats.forget(instanceId)
}

export async function mainOpenAI({ currentMessage, chatId, instanceId, chatName }: ChatMessage): Promise<string> {
  try {
    const text = await goOn(instanceId, chatId, {
      input: formatMessageForAI({ currentMessage, chatName }),
      instructions: 'Você é um assistente prestativo.',
    })
    if (!text) throw new Error('Estrutura inesperada na resposta da API')
    return text
  } catch (error) {
    console.error('Erro na Responses API:', error)
    throw error
  }
}

export async function generateTextResponse({ currentMessage, chatId, instanceId }: ChatMessage): Promise<string> {
  try {
    const text = await goOn(instanceId, chatId, {
      input: `O cliente enviou esta mensagem de voz: "${currentMessage}". Responda de forma amigável, no idioma: ${settings.get(instanceId)!.LANG}`,
      instructions: 'Você é um assistente prestativo e amigável. Responda de forma clara e natural.',
    })
    return text?.trim() ?? apologies.noReply
  } catch (error) {
    console.error('Erro ao gerar a resposta:', error)
    return apologies.failedReply
  }
}

/** Says the next thing in a chat's conversation. The instructions count where the owner has given none. */
async function goOn(instanceId: string, chatId: string, said: { input: string; instructions: string }) {
  const responses = activeChats.of(instanceId)
  const { DEFAULT_MODEL, DEFAULT_TEMPERATURE } = getContextConfig(instanceId)
  const ask = () =>
    respond(instanceId, {
      model: DEFAULT_MODEL,
      input: said.input,
      previous_response_id: responses.get(chatId),
      instructions: settings.get(instanceId)!.OPENAI_ASSISTANT_INSTRUCTIONS || said.instructions,
      temperature: DEFAULT_TEMPERATURE,
    })
  const response = await inConversation(ask, () => responses.delete(chatId))
  responses.set(chatId, response.id)
  return extractResponseText(response)
}

export async function ask({ text, instanceId, instructions, model, temperature, neutral }: Question) {
  const { DEFAULT_MODEL, DEFAULT_TEMPERATURE } = getContextConfig(instanceId)
  const { OPENAI_ASSISTANT_INSTRUCTIONS } = settings.get(instanceId)!
  const response = await respond(instanceId, {
    model: model || DEFAULT_MODEL,
    input: text,
    instructions: (!neutral && OPENAI_ASSISTANT_INSTRUCTIONS) || instructions,
    temperature: temperature ?? (neutral ? undefined : DEFAULT_TEMPERATURE),
  })
  return extractResponseText(response) ?? undefined
}
