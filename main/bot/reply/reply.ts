import { settings } from '../../state.ts'
import { type ChatMessage, completeEngine } from '../llm/index.ts'
import { sendAudioWithAI, sendMessage } from '../sending/index.ts'
import type { Stage, Turn } from '../turn.ts'
import { splitMessages, splitMessagesIntoLargerParts } from '../util/index.ts'
import { retryRequest } from './retry.ts'

/** Answers with the instance's engine, in writing or by voice. */
export const reply: Stage = async turn => {
  const { chatId, instanceId, sock, messages, msg } = turn
  try {
    console.log('📥 Mensagens a responder:', messages)
    const currentMessage = wordsForVoice(turn)
    const isSpoken = currentMessage !== undefined
    const answer = isSpoken
      ? await generateTextResponseSelector({ currentMessage, chatId, instanceId })
      : await retryRequest(turn)
    if (answer) {
      console.log('💬 Resposta do modelo:', answer)
      if (isSpoken) await sendAudioWithAI({ chatId, instanceId, sock, messageId: msg.key.id, answer })
      else await sendInParts(turn, answer)
    } else {
      console.log('🤷 O modelo não deu resposta')
    }
  } catch (error) {
    console.error(`❌ Erro ao responder à conversa ${chatId}:`, error)
  }
  console.log(`✅ Processamento concluído da conversa ${chatId}.`)
  return true
}

/** What is to be answered by voice: a voice note at the head of the turn, or anything where the owner wants it so. */
function wordsForVoice({ instanceId, messages: [first], text }: Turn): string | undefined {
  if (typeof first === 'object' && first.category === 'audio') return first.textContent
  const { RESPONDER_AUDIO_POR_VOZ, RESPONDER_APENAS_AUDIO_COM_AUDIO } = settings.get(instanceId)!
  const isAlwaysSpoken = RESPONDER_AUDIO_POR_VOZ === 'habilitada' && RESPONDER_APENAS_AUDIO_COM_AUDIO === 'desabilitada'
  return isAlwaysSpoken ? text : undefined
}

/** Written by the engine that the instance has now, for somebody who hears it. */
async function generateTextResponseSelector(message: ChatMessage): Promise<string | undefined> {
  const engine = completeEngine(settings.get(message.instanceId)?.AI_SELECTED)
  console.log('🤖 A resposta em voz é escrita com:', engine.name)
  return engine.replyToVoice(message)
}

/** Sentence by sentence or in larger parts, as the owner likes it. */
async function sendInParts(turn: Turn, answer: string): Promise<void> {
  const isCutFine = settings.get(turn.instanceId)!.QUEBRAR_MENSAGENS === true
  const parts = isCutFine ? splitMessages(answer) : splitMessagesIntoLargerParts(answer)
  for (const messageToSend of parts) await sendMessage({ ...turn, messageToSend })
}
