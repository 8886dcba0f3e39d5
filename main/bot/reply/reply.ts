import { settings } from '../../state.ts'
import { completeEngine, getHandler } from '../llm/index.ts'
import type { Stage, Turn } from '../turn.ts'
import { splitMessages, splitMessagesIntoLargerParts } from '../util/index.ts'
import { retryRequest } from './retry.ts'
import { isSpoken } from './spoken.ts'

/** Answers with the instance's engine, in writing or by voice. */
export const reply: Stage = async turn => {
  const { chatId, instanceId, AI_SELECTED, messages, msg } = turn
  try {
    console.log('📥 Mensagens a responder:', messages)
    const byVoice = isSpoken(messages, settings.get(instanceId)!)
    const ask = byVoice ? completeEngine(AI_SELECTED).replyToVoice : getHandler(AI_SELECTED)
    const answer = await retryRequest(turn, ask)
    if (answer) {
      console.log('💬 Resposta do modelo:', answer)
      if (byVoice) await turn.speak(answer, msg.key.id)
      else await sayInParts(turn, answer)
    } else {
      console.log('🤷 O modelo não deu resposta')
    }
  } catch (error) {
    console.error(`❌ Erro ao responder à conversa ${chatId}:`, error)
  }
  console.log(`✅ Processamento concluído da conversa ${chatId}.`)
  return true
}

/** Sentence by sentence or in larger parts, as the owner likes it, until a person takes over. */
async function sayInParts(turn: Turn, answer: string): Promise<void> {
  const isCutFine = settings.get(turn.instanceId)!.QUEBRAR_MENSAGENS === true
  const parts = isCutFine ? splitMessages(answer) : splitMessagesIntoLargerParts(answer)
  for (const part of parts) if (!(await turn.say(part))) return
}
