import { settings } from '../../state.ts'
import { inBackground } from '../../timing.ts'
import { chat } from '../sending/index.ts'
import type { Stage, Turn } from '../turn.ts'
import { farewellIn, hasOptedOut, isOnlyThanks } from '../util/index.ts'
import { isSurveyOn, watchSilence } from './silence.ts'

/** Begins the wait for a customer's silence, in which he is asked for a grade. */
export const rating: Stage = async turn => {
  const { instanceId, chatId } = turn
  if (isSurveyOn(instanceId) && !isGoodbye(turn)) {
    inBackground(`A pesquisa de satisfação de ${chatId} parou`, () => watchSilence(chat(instanceId, chatId)))
  }
  return false
}

function isFarewell({ instanceId, text }: Turn): boolean {
  const { isOptOut, isBought } = farewellIn(text, settings.get(instanceId)!)
  return isOptOut || isBought
}

/** Thanks begin no conversation and bring no second warning, and who has opted out is left alone for good. */
const isGoodbye = (turn: Turn): boolean =>
  isFarewell(turn) || hasOptedOut(turn.instanceId, turn.chatId) || isOnlyThanks(turn.question)
