import { inBackground } from '../timing.ts'
import { takeMessages } from './chat/index.ts'
import { flowGate } from './flows/index.ts'
import { imageCommand } from './images/index.ts'
import { getHandler } from './llm/index.ts'
import { reply } from './reply/index.ts'
import { fileTriggers } from './triggers/index.ts'
import type { BufferedMessage, ChatContext, Stage, Turn } from './turn.ts'

/** The first stage that takes the turn ends it. */
export const stages: Stage[] = [imageCommand, fileTriggers, flowGate, reply]

/** Takes what came in during a turn back to the router, where it waits for a turn of its own. */
type HandBack = (messages: BufferedMessage[]) => unknown

/** Answers everything that a chat has written since its last turn. */
export async function processMessage(context: ChatContext, handBack: HandBack): Promise<void> {
  const ends = occupyChat(context, handBack)
  try {
    const turn = beginTurn(context, ends)
    for (const stage of stages) if (await stage(turn)) return
  } finally {
    ends()
  }
}

/** Keeps the chat busy until the end is called. Only the first call counts: a newer turn may be at work by then. */
function occupyChat(context: ChatContext, handBack: HandBack): Turn['ends'] {
  const { chatId, processingStates } = context
  processingStates.set(chatId, true)
  let isOver = false
  return () => {
    if (isOver) return
    isOver = true
    processingStates.delete(chatId)
    const messages = takeMessages(context)
    if (messages.length === 0) return
    console.log(`📬 Novas mensagens da conversa ${chatId} chegaram durante a resposta`)
    inBackground('Mensagens que chegaram durante a resposta', () => handBack(messages))
  }
}

function beginTurn(context: ChatContext, ends: Turn['ends']): Turn {
  const messages = takeMessages(context)
  const typedText = messages.map(message => (typeof message === 'string' ? message : message.textContent)).join('\n')
  const handler = getHandler(context.AI_SELECTED)
  return { ...context, messages, typedText, text: typedText.toLowerCase(), handler, ends }
}
