import { apologyFor, completeEngine, engineNamed, getHandler, isTrouble } from '../llm/index.ts'
import { isSpoken } from '../sending/index.ts'
import type { Stage, Turn } from '../turn.ts'
import { answerTo, type Outcome } from './answer.ts'
import { takesContacts } from './contacts.ts'
import { leavePdfsToStaff } from './fixed-answer.ts'
import { isMachine } from './machines.ts'
import { questionOf } from './question.ts'
import type { Answering } from './retry.ts'

/** Answers with the account's engine, in writing or by voice. */
export const reply: Stage = async turn => {
  const { chatId, heard, msg } = turn
  if (isMachine(turn)) {
    console.log(`🤖 A conversa ${chatId} repete sempre o mesmo texto e fica sem resposta`)
    return true
  }
  try {
    if (await takesContacts(turn)) return true
    await leavePdfsToStaff(turn)
    const byVoice = isSpoken(heard, turn.settings)
    const engine = engineFor(turn, byVoice)
    const { answer, excuses } = await answerTo(turn, engine)
      .finally(turn.ends)
      .catch(failure => apologise(turn, engine, failure))
    for (const excuse of excuses) await turn.say(excuse, { isNews: true })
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

/** An apology is no answer: who has read one still waits for it, and need not ask once more when the service is back. */
async function apologise(turn: Turn, { rememberExchange }: Answering, failure: unknown): Promise<Outcome> {
  const { instanceId, chatId, text } = turn
  const answer = apologyFor(instanceId, failure, text ? 'answer' : 'file')
  if (!answer) return { excuses: [] }
  if (isTrouble(failure)) rememberExchange?.({ said: questionOf(turn, []), answer, chatId, instanceId })
  await turn.say(answer, { isAnswer: false })
  return { excuses: [] }
}

function engineFor({ settings: { AI_SELECTED } }: Turn, byVoice: boolean): Answering {
  if (!byVoice) return { ...engineNamed(AI_SELECTED), ask: getHandler(AI_SELECTED) }
  const engine = completeEngine(AI_SELECTED)
  return { ...engine, ask: engine.replyToVoice }
}
