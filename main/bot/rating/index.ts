import { inBackground } from '../../timing.ts'
import { awaited } from '../dialogue/index.ts'
import { chat } from '../sending/index.ts'
import type { Stage } from '../turn.ts'
import { isSurveyOn, stopWatching, watchSilence } from './silence.ts'
import { survey } from './survey.ts'

/** Takes a customer's grade and its reason. Every other turn begins the wait for his silence, in which he is asked. */
export const rating: Stage = async turn => {
  const { instanceId, chatId } = turn
  // Who is in the middle of something else answers that; the survey waits.
  if (!awaited(turn) && (await survey.answers(turn))) {
    stopWatching(turn)
    return true
  }
  if (isSurveyOn(instanceId)) {
    inBackground(`A pesquisa de satisfação de ${chatId} parou`, () => watchSilence(chat(instanceId, chatId)))
  }
  return false
}
