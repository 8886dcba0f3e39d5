import { note } from '../chat/index.ts'
import type { Stage } from '../turn.ts'
import { flowInCharge, placeOf } from './place.ts'

/** Leaves a chat that is in a flow to the owner's system behind it. */
export const flowGate: Stage = turn => {
  const { FLUXO_ATIVO, FLUXOS = [] } = turn.settings
  if (FLUXO_ATIVO !== true) return false
  const isSilent = flowInCharge(turn) !== undefined
  const verdict = isSilent ? '⛔ o assistente não responde' : '✅ o assistente responde'
  console.log(`🔀 Conversa ${turn.chatId} ${placeOf(turn.chatId, FLUXOS)}: ${verdict}`)
  // The assistant that goes on after the system has to know what the customer has told it.
  if (isSilent) note(turn, 'customer', turn.typedText)
  return isSilent
}
