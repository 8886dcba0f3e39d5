import { inBackground } from '../../timing.ts'
import { chat } from '../sending/index.ts'
import type { Stage } from '../turn.ts'
import { hasOptedOut, isOnlyThanks } from '../util/index.ts'
import { isSurveyOn, watchSilence } from './silence.ts'

/**
 * Begins the wait for a customer's silence, in which he is asked for a grade. Thanks begin no conversation and bring no
 * second warning, and who has opted out is left alone for good.
 */
export const rating: Stage = async ({ instanceId, chatId, question }) => {
  if (isSurveyOn(instanceId) && !isOnlyThanks(question) && !hasOptedOut(instanceId, chatId)) {
    inBackground(`A pesquisa de satisfação de ${chatId} parou`, () => watchSilence(chat(instanceId, chatId)))
  }
  return false
}
