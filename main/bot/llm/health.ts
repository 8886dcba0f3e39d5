import type { AssistantTrouble } from '../../../shared/assistant.ts'
import type { AiEngine } from '../../../shared/settings.ts'
import { settings } from '../../state.ts'
import { patientFetch } from './clients.ts'
import { failureIn } from './failures.ts'
import { setTrouble } from './troubles.ts'

/** Sends an account's requests to a model that answers chats, and learns from each whether the assistant can. */
export function watchedFetch(engine: AiEngine, instanceId: string): typeof patientFetch {
  const asked = settings.get(instanceId)
  const learn = (trouble: AssistantTrouble | null) => {
    // What becomes of a request says nothing of settings that were saved meanwhile.
    if (asked?.AI_SELECTED === engine && asked === settings.get(instanceId)) setTrouble(instanceId, trouble)
  }
  return async (input, init) => {
    try {
      const answer = await patientFetch(input, init)
      learn((await failureIn(answer))?.trouble ?? null)
      return answer
    } catch (error) {
      learn('service')
      throw error
    }
  }
}
