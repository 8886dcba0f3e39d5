import { settings } from '../../state.ts'
import { inBackground } from '../../timing.ts'
import { awaited } from '../dialogue/index.ts'
import { chat } from '../sending/index.ts'
import type { Stage, Turn } from '../turn.ts'
import { farewellIn, hasOptedOut, isOnlyThanks } from '../util/index.ts'
import { isSurveyOn, stopWatching, watchSilence } from './silence.ts'
import { surveyAnswer } from './survey.ts'

/** Takes a customer's grade and its reason. Every other turn begins the wait for his silence, in which he is asked. */
export const rating: Stage = async turn => {
  if (await gradeAnswer(turn)) return true
  const { instanceId, chatId } = turn
  if (isSurveyOn(instanceId) && !isGoodbye(turn)) {
    inBackground(`A pesquisa de satisfação de ${chatId} parou`, () => watchSilence(chat(instanceId, chatId)))
  }
  return false
}

/** Takes a grade and its reason, and ends the wait for the silence of whoever takes his leave. */
export const gradeAnswer: Stage = async turn => {
  const hasLeft = isFarewell(turn)
  // Who is in the middle of something else answers that, and who wants no more reminders gives no reason for a grade.
  const isTaken = !hasLeft && awaited(turn) === undefined && (await surveyAnswer(turn))
  if (hasLeft || isTaken) stopWatching(turn)
  return isTaken
}

function isFarewell({ instanceId, text }: Turn): boolean {
  const { isOptOut, isBought } = farewellIn(text, settings.get(instanceId)!)
  return isOptOut || isBought
}

/** Thanks begin no conversation and bring no second warning, and who has opted out is left alone for good. */
const isGoodbye = (turn: Turn): boolean =>
  isFarewell(turn) || hasOptedOut(turn.instanceId, turn.chatId) || isOnlyThanks(turn.question)
