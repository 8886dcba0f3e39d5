import { inBackground } from '../../timing.ts'
import { askerOf, asksSomething, isPromised, isWithPerson, leaveForNextTurn } from '../chat/index.ts'
import { completeEngine, engineNamed, getHandler } from '../llm/index.ts'
import { callStaff, staffKnow } from '../notices/index.ts'
import { isSpoken } from '../sending/index.ts'
import { type Stage, type Turn, wasForPerson } from '../turn.ts'
import { isOnlyThanks, promisesPerson } from '../words/index.ts'
import { answerTo, type Outcome } from './answer.ts'
import { apologise, staysUnanswered } from './apology.ts'
import { takesContacts } from './contacts.ts'
import { leavePdfsToStaff } from './fixed-answer.ts'
import type { Said } from './for-staff.ts'
import type { Answering } from './retry.ts'
import { textsOf } from './texts.ts'

/** Answers with the account's engine, in writing or by voice. */
export const reply: Stage = async turn => {
  try {
    if (await takesContacts(turn)) return true
    await leavePdfsToStaff(turn)
    const byVoice = isSpoken(turn.heard, turn.settings)
    const outcome = await answerTo(turn, engineFor(turn, byVoice))
      .finally(turn.ends)
      .catch(failure => apologise(turn, failure))
    if (outcome) await tells(turn, outcome, byVoice)
  } catch (error) {
    console.error(`❌ Erro ao responder à conversa ${turn.chatId}:`, error)
  }
  return true
}

async function tells(turn: Turn, { said, excuses }: Outcome, byVoice: boolean): Promise<void> {
  const isUnheard = !said && turn.heard.some(({ isUnheard }) => isUnheard)
  if (isUnheard) leaveForNextTurn(turn, turn.heard)
  const manner = { isNews: true, hasMore: said !== undefined, isAnswer: !isUnheard, asks: askerOf(turn) }
  // What he has shown a person need not be understood here.
  if (!wasForPerson(turn)) for (const excuse of excuses) await turn.say(excuse, manner)
  if (isUnheard) {
    if (excuses.length === 0) turn.floor?.answer?.leaveToOwner()
    staysUnanswered(turn)
  }
  if (said) await says(turn, said, byVoice)
}

/**
 * Models promise what only a person can do, such as to ask the team: the staff have to hear of it, and of each question that
 * follows. To an "ok" they only say once more what they have promised.
 */
async function says(turn: Turn, said: Said, byVoice: boolean): Promise<void> {
  console.log(`💬 Resposta do modelo para ${turn.chatId}:`, said.answer)
  // Some models write the mark and nothing else.
  const answer = said.answer || textsOf(turn.instanceId).leftToStaff
  const owes = said.isForStaff || promisesPerson(answer)
  // "Tá certo, vou sim" may have been his last word to a person: it wants no answer an hour later.
  if (wasForPerson(turn) && !owes && !asksSomething(turn.typedText)) return
  const isRepeated = isPromised(turn) && isOnlyThanks(turn.text)
  // Before he is answered: after a crash, the next process only sends what is left of the answer.
  if (owes && !isRepeated && !staffKnow(turn) && !isWithPerson(turn, turn.since)) {
    inBackground('A equipe não soube de uma promessa', () => callStaff(turn, textsOf(turn.instanceId).promised, answer))
  }
  await (byVoice ? turn.speak(answer, turn.msg.key.id, { owes }) : turn.answer(answer, { owes }))
}

function engineFor({ settings: { AI_SELECTED } }: Turn, byVoice: boolean): Answering {
  if (!byVoice) return { ...engineNamed(AI_SELECTED), ask: getHandler(AI_SELECTED) }
  const engine = completeEngine(AI_SELECTED)
  return { ...engine, ask: engine.replyToVoice }
}
