import type { Stage } from '../turn.ts'
import { tellOfIntent } from './actions.ts'
import { intentIn } from './intent.ts'

/** Has a person see to what the owner doesn't leave to the assistant. */
export const intents: Stage = async turn => {
  if (turn.settings.RESUMO_HABILITADO !== true) return false
  const intent = await intentIn(turn)
  if (!intent) return false
  await tellOfIntent(turn, intent)
  return true
}
