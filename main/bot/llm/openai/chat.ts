import type { OpenAI } from 'openai'
import { settings } from '../../../state.ts'
import { type ChatAddress, ChatMap } from '../../chat/index.ts'
import { formatMessageForAI } from '../../util/index.ts'
import type { ChatMessage, Exchange, Question } from '../engine.ts'
import { promptWithFiles } from '../file-reply.ts'
import { inConversation } from '../sessions.ts'
import { inputWithFiles } from './files.ts'
import { extractResponseText, getContextConfig, respond } from './service.ts'

/** The service keeps a chat's conversation and goes on from its last response. */
interface Conversation {
  lastResponse?: string
  /** What was said without the model since then: the next request tells the service. */
  untold: string
}

const activeChats = new ChatMap<Conversation>()

function openConversation(chat: ChatAddress): Conversation {
  const conversation = activeChats.get(chat) ?? { untold: '' }
  activeChats.set(chat, conversation)
  return conversation
}

/** In a flow the model may not be asked for months. */
const MOST_UNTOLD_LETTERS = 20_000

export function rememberExchange({ said, answer, ...chat }: Exchange): void {
  const conversation = openConversation(chat)
  const all = `${conversation.untold}${said}\n[Você respondeu]\n${answer}\n\n`
  conversation.untold = all.slice(-MOST_UNTOLD_LETTERS)
}

export const clearActiveChatsOpenAI = (instanceId: string): void => activeChats.deleteInstance(instanceId)

export const mainOpenAI = ({ currentMessage, chatName, ...chat }: ChatMessage): Promise<string> =>
  goOn(chat, {
    input: formatMessageForAI({ currentMessage, chatName }),
    instructions: 'Você é um assistente prestativo.',
  })

export const generateTextResponse = ({ currentMessage, ...chat }: ChatMessage): Promise<string> =>
  goOn(chat, {
    input: `O cliente enviou esta mensagem de voz: "${currentMessage}". Responda de forma amigável, no idioma: ${settings.get(chat.instanceId)!.LANG}`,
    instructions: 'Você é um assistente prestativo e amigável. Responda de forma clara e natural.',
  })

type Where = Omit<ChatMessage, 'currentMessage'>

/** Says the next thing in a chat's conversation. The instructions count where the owner has given none. */
async function goOn({ files, ...chat }: Where, said: { input: string; instructions: string }): Promise<string> {
  const conversation = openConversation(chat)
  const { untold } = conversation
  if (files?.length) {
    const input = inputWithFiles(chat.instanceId, files, untold + promptWithFiles({ ...chat, files }, said.input))
    return extractResponseText(await answerNext(chat.instanceId, conversation, { ...said, input }))
  }
  const response = await answerNext(chat.instanceId, conversation, { ...said, input: untold + said.input })
  conversation.lastResponse = response.id
  // Another file may have been answered meanwhile.
  conversation.untold = conversation.untold.slice(untold.length)
  return extractResponseText(response)
}

type Said = Pick<OpenAI.Responses.ResponseCreateParamsNonStreaming, 'input' | 'instructions'>

/** The answer to what comes next in a conversation. What is kept of it is the caller's choice. */
function answerNext(instanceId: string, conversation: Conversation, { input, instructions }: Said) {
  const { DEFAULT_MODEL, DEFAULT_TEMPERATURE } = getContextConfig(instanceId)
  const ask = () =>
    respond(instanceId, {
      model: DEFAULT_MODEL,
      input,
      previous_response_id: conversation.lastResponse,
      instructions: settings.get(instanceId)!.OPENAI_ASSISTANT_INSTRUCTIONS || instructions,
      temperature: DEFAULT_TEMPERATURE,
    })
  return inConversation(ask, () => {
    const hadBegun = Boolean(conversation.lastResponse)
    conversation.lastResponse = undefined
    return hadBegun
  })
}

export async function ask({ instanceId, instructions, text, model }: Question): Promise<string> {
  const { DEFAULT_MODEL, DEFAULT_TEMPERATURE: temperature } = getContextConfig(instanceId)
  const response = await respond(instanceId, { model: model || DEFAULT_MODEL, input: text, instructions, temperature })
  return extractResponseText(response, true)
}
