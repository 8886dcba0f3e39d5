import { note, saidAt } from '../chat/index.ts'
import type { Stage, Turn } from '../turn.ts'
import { flowInCharge, placeOf } from './place.ts'

/** Leaves a chat that is in a flow to the owner's system behind it. */
export const flowGate: Stage = turn => {
  const { FLUXO_ATIVO, FLUXOS = [] } = turn.settings
  if (FLUXO_ATIVO !== true) return false
  const isSilent = flowInCharge(turn) !== undefined || isAnsweredByFlow(turn)
  const verdict = isSilent ? '⛔ o assistente não responde' : '✅ o assistente responde'
  console.log(`🔀 Conversa ${turn.chatId} ${placeOf(turn.chatId, FLUXOS)}: ${verdict}`)
  // The assistant that goes on after the system has to know what the customer has told it.
  if (isSilent) note(turn, 'customer', turn.typedText)
  return isSilent
}

/** A flow may end with its answer, before the turn of what it has answered. */
const isAnsweredByFlow = (turn: Turn): boolean =>
  turn.heard.every(({ isForFlow, at }) => isForFlow && saidAt(turn) > at)
