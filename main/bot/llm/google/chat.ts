import type { Content } from '@google/genai'
import { settings } from '../../../state.ts'
import { saoPauloTime } from '../../util/index.ts'
import { READING_TIMEOUT_MS, timeoutFor } from '../clients.ts'
import type { ChatMessage, Exchange, Question } from '../engine.ts'
import { isSeen, promptWithFiles } from '../file-reply.ts'
import { inConversation } from '../sessions.ts'
import { asPart } from './files.ts'
import { generateText } from './service.ts'
import { type GeminiChatSession, getOrCreateChatSession, newSession, remember } from './sessions.ts'

/** Answers within the chat's conversation. */
export const mainGoogle = (message: ChatMessage): Promise<string> =>
  goOn(message.instanceId, getOrCreateChatSession(message), message)

export function ask({ instanceId, instructions: systemInstruction, text }: Question): Promise<string> {
  const { model } = newSession(instanceId)
  const contents: Content[] = [{ role: 'user', parts: [{ text }] }]
  const httpOptions = { timeout: timeoutFor(text) }
  return generateText(instanceId, { model, contents, systemInstruction, httpOptions }, true)
}

type Message = Pick<ChatMessage, 'currentMessage' | 'chatName' | 'files'>

async function goOn(instanceId: string, session: GeminiChatSession, message: Message): Promise<string> {
  const { files } = message
  const text = frame(message)
  if (files?.length) {
    const parts = [...files.filter(isSeen).map(asPart), { text: promptWithFiles({ files, instanceId }, text) }]
    return answerNext(instanceId, session, { role: 'user', parts }, READING_TIMEOUT_MS)
  }
  const said: Content = { role: 'user', parts: [{ text }] }
  const answer = await answerNext(instanceId, session, said, timeoutFor(text))
  remember(session, said, answer)
  return answer
}

/** The answer to what comes next in a conversation. What is kept of it is the caller's choice. */
function answerNext(instanceId: string, session: GeminiChatSession, said: Content, timeout: number) {
  const ask = () =>
    generateText(instanceId, {
      model: session.model,
      contents: [...session.history, said],
      systemInstruction: instructions(settings.get(instanceId)!.GEMINI_PROMPT),
      httpOptions: { timeout },
    })
  return inConversation(ask, () => session.history.splice(0).length > 0)
}

export function rememberExchange({ said, answer, ...chat }: Exchange): void {
  remember(getOrCreateChatSession(chat), { role: 'user', parts: [{ text: said }] }, answer)
}

/** Tells the model who says something and when. */
function frame({ currentMessage, chatName }: Message): string {
  const name = chatName ? `Nome: ${chatName}\n` : ''
  return `${name}A mensagem do cliente foi recebida em ${saoPauloTime()} - "${currentMessage}"\n\nResponda diretamente ao que foi pedido, de forma natural.`
}

const instructions = (prompt: string) =>
  `${prompt}\n\nIMPORTANTE: Seja objetivo nas respostas. Se não tiver certeza de uma informação, não a invente: diga que vai verificar com a equipe.`.trim()
