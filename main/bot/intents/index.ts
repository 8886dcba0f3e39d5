import type { InstanceSettings } from '../../../shared/settings.ts'
import { isWithPerson } from '../chat/index.ts'
import { wishStage } from '../turn.ts'
import { tellOfIntent } from './actions.ts'
import { intentIn } from './intent.ts'

const isOn = ({ RESUMO_HABILITADO }: InstanceSettings): boolean => RESUMO_HABILITADO === true

export { additions } from './additions.ts'

/** Has a person see to what the owner doesn't leave to the assistant. */
export const intents = wishStage(isOn, intentIn, async (turn, intent) => {
  if (!(await tellOfIntent(turn, intent))) return false
  // Where the assistant leaves the chat to the staff, they answer the rest as well.
  return isWithPerson(turn) || turn.settings[`INTENCAO_${intent}_MENSAGEM`]
})
