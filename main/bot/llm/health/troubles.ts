import type { AssistantTrouble } from '../../../../shared/assistant.ts'
import { sendIPCToFrontend } from '../../../shell/index.ts'

const troubles = new Map<string, AssistantTrouble>()

/** Keeps what is known of an account's assistant now, and tells the window where that is new. */
export function setTrouble(instanceId: string, trouble: AssistantTrouble | null): AssistantTrouble | null {
  if (trouble === (troubles.get(instanceId) ?? null)) return trouble
  if (trouble) troubles.set(instanceId, trouble)
  else troubles.delete(instanceId)
  sendIPCToFrontend('assistant-trouble', { instanceId, trouble })
  return trouble
}

export const allTroubles = (): Iterable<[instanceId: string, AssistantTrouble]> => troubles
