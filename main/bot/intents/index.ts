import { isWithPerson } from '../chat/index.ts'
import type { Stage } from '../turn.ts'
import { tellOfIntent } from './actions.ts'
import { intentIn } from './intent.ts'

/** Has a person see to what the owner doesn't leave to the assistant. */
export const intents: Stage = async turn => {
  if (turn.settings.RESUMO_HABILITADO !== true) return false
  const intent = await intentIn(turn)
  if (!intent) return false
  await tellOfIntent(turn, intent)
  // Where the assistant leaves the chat to the staff, they answer the rest as well.
  return isWithPerson(turn) || turn.settings[`INTENCAO_${intent}_MENSAGEM`]
}
