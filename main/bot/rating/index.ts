import { inBackground } from '../../timing.ts'
import { chat } from '../sending/index.ts'
import type { Stage } from '../turn.ts'
import { wantsNothing } from '../words/index.ts'
import { isSurveyed, watchSilence } from './silence.ts'

export { grade } from './survey.ts'

/**
 * Begins the wait for a customer's silence, in which he is asked for a grade. Thanks and refusals begin no conversation and
 * bring no second warning.
 */
export const rating: Stage = turn => {
  const { instanceId, chatId, text } = turn
  if (isSurveyed(turn) && !wantsNothing(text)) {
    inBackground(`A pesquisa de satisfação de ${chatId} parou`, () => watchSilence(chat(instanceId, chatId)))
  }
  return false
}
