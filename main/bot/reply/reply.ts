import { MINUTE_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import { inBackground } from '../../timing.ts'
import {
  askerOf,
  asksSomething,
  isPromised,
  isWithPerson,
  lastRead,
  leaveForNextTurn,
  saidAt,
  saysThanks,
} from '../chat/index.ts'
import { apologyFor, completeEngine, Declined, engineNamed, getHandler, isTrouble } from '../llm/index.ts'
import { callStaff, staffKnow } from '../notices/index.ts'
import { isSpoken } from '../sending/index.ts'
import { hasWaited, type Stage, type Turn, wasForPerson } from '../turn.ts'
import { isOnlyThanks, promisesPerson } from '../words/index.ts'
import { answerTo, type Outcome } from './answer.ts'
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
  for (const excuse of excuses) await turn.say(excuse, manner)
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

/**
 * An apology is no answer: who has read one still waits for it, and gets it when the service is back. That may take hours, so
 * the staff hear of him. What he was asked before stays open. Who only says thanks waits for nothing.
 */
async function apologise(turn: Turn, failure: unknown): Promise<void> {
  if (isWithPerson(turn, turn.since)) return
  const apology = apologyFor(turn.instanceId, failure, turn.text ? 'answer' : 'file')
  const isThanks = !hasWaited(turn) && saysThanks(turn, turn.text)
  if (isTrouble(failure) && !isThanks) {
    leaveForNextTurn(turn, turn.heard)
    if (hasWaited(turn)) return staysUnanswered(turn)
  }
  const isLeft = failure instanceof Declined && (await leaveToStaff(turn))
  const waits = !isThanks && !isLeft
  if (apology && waits && !hasJustRead(turn, apology)) await turn.say(apology, { isAnswer: false, asks: askerOf(turn) })
  else turn.floor?.answer?.leaveToOwner()
  if (waits) staysUnanswered(turn)
}

const PATIENCE_MS = 5 * MINUTE_MS

/** Many write several messages in a row, and need to read only once that there is a problem. */
const hasJustRead = (turn: Turn, text: string): boolean => lastRead(turn) === text && now() - saidAt(turn) < PATIENCE_MS

/** Has the staff hear of a customer who waits. Of who has waited before they know, and he reads no question once more. */
function staysUnanswered(turn: Turn): void {
  if (hasWaited(turn)) turn.lastly = undefined
  else
    inBackground('A equipe não soube de quem ficou sem resposta', () =>
      callStaff(turn, textsOf(turn.instanceId).unanswered),
    )
}

/** Models decline to speak of violence, also with who needs help. False where no person hears of him either. */
async function leaveToStaff(turn: Turn): Promise<boolean> {
  const texts = textsOf(turn.instanceId)
  const isKnown = isPromised(turn)
  const owes = await callStaff(turn, texts.declined)
  if (owes && !isKnown) await turn.say(texts.leftToStaff, { owes, isNews: true })
  return owes
}

function engineFor({ settings: { AI_SELECTED } }: Turn, byVoice: boolean): Answering {
  if (!byVoice) return { ...engineNamed(AI_SELECTED), ask: getHandler(AI_SELECTED) }
  const engine = completeEngine(AI_SELECTED)
  return { ...engine, ask: engine.replyToVoice }
}
