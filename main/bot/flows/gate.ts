import { settings } from '../../state.ts'
import type { Stage } from '../turn.ts'
import { flowOf, placeOf } from './place.ts'

/** Leaves a chat that is in a flow to the owner's system behind it. */
export const flowGate: Stage = async ({ chatId, instanceId }) => {
  const { FLUXO_ATIVO, FLUXOS = [] } = settings.get(instanceId)!
  if (FLUXO_ATIVO !== true) return false
  const flow = flowOf(chatId, FLUXOS)
  // A flow that only listens may have taken in chats before it was made so.
  const isSilent = flow !== undefined && flow.apenasWebhookSaida !== true
  const verdict = isSilent ? '⛔ o assistente não responde' : '✅ o assistente responde'
  console.log(`🔀 Conversa ${chatId} ${placeOf(chatId, FLUXOS)}: ${verdict}`)
  return isSilent
}
