import { inBackground } from '../../timing.ts'
import { chat } from '../sending/index.ts'
import type { Stage } from '../turn.ts'
import { stopWatching, watchSilence } from './silence.ts'
import { answersSurvey, keepGrade } from './survey.ts'

/** Takes an answer to the survey. Any other turn begins the wait for the customer's silence, in which he is asked. */
export const rating: Stage = async turn => {
  const { instanceId, chatId, settings } = turn
  if (await answersSurvey(turn)) {
    stopWatching(turn)
    return true
  }
  if (settings.ANALYTICS_HABILITADO) {
    inBackground(`A pesquisa de satisfação de ${chatId} parou`, () => watchSilence(chat(instanceId, chatId), settings))
  }
  return false
}

/** A grade counts also where nobody answers. */
export const silentGrade: Stage = turn => keepGrade(turn) !== undefined
