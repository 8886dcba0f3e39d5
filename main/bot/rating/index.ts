import { settings } from '../../state.ts'
import { inBackground } from '../../timing.ts'
import { awaited } from '../dialogue/index.ts'
import { chat } from '../sending/index.ts'
import type { Stage, Turn } from '../turn.ts'
import { farewellIn } from '../util/index.ts'
import { isSurveyOn, stopWatching, watchSilence } from './silence.ts'
import { survey } from './survey.ts'

/** Takes a customer's grade and its reason. Every other turn begins the wait for his silence, in which he is asked. */
export const rating: Stage = async turn => {
  const { instanceId, chatId } = turn
  if (!hasPrecedence(turn) && (await survey.answers(turn))) {
    stopWatching(turn)
    return true
  }
  if (isSurveyOn(instanceId)) {
    inBackground(`A pesquisa de satisfação de ${chatId} parou`, () => watchSilence(chat(instanceId, chatId)))
  }
  return false
}

/** Who is in the middle of something else answers that, and who wants no more reminders gives no reason for a grade. */
function hasPrecedence(turn: Turn): boolean {
  const { isOptOut, isBought } = farewellIn(turn.text, settings.get(turn.instanceId)!)
  return isOptOut || isBought || awaited(turn) !== undefined
}
