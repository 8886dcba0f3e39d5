import { apologyFor, completeEngine, getHandler } from '../llm/index.ts'
import { isSpoken } from '../sending/index.ts'
import type { Stage, Turn } from '../turn.ts'
import { isMachine } from './machines.ts'
import { retryRequest } from './retry.ts'

/** Answers with the account's engine, in writing or by voice. */
export const reply: Stage = async turn => {
  const { chatId, AI_SELECTED, heard, msg } = turn
  if (isMachine(turn)) {
    console.log(`🤖 A conversa ${chatId} repete sempre o mesmo texto e fica sem resposta`)
    return true
  }
  try {
    const byVoice = isSpoken(heard, turn.settings)
    const ask = byVoice ? completeEngine(AI_SELECTED).replyToVoice : getHandler(AI_SELECTED)
    const answer = await retryRequest(turn, ask).catch(failure => apologise(turn, failure))
    if (answer) {
      console.log(`💬 Resposta do modelo para ${chatId}:`, answer)
      if (byVoice) await turn.speak(answer, msg.key.id)
      else await turn.answer(answer)
    }
  } catch (error) {
    console.error(`❌ Erro ao responder à conversa ${chatId}:`, error)
  }
  return true
}

/** An apology is no answer: who has read one still waits for it. */
async function apologise(turn: Turn, failure: unknown): Promise<undefined> {
  await turn.say(apologyFor(turn.instanceId, failure) ?? '', { isAnswer: false })
}
