import type { AssistantTrouble } from '../../../shared/assistant.ts'
import { sendIPCToFrontend } from '../../shell/index.ts'
import { inBackground } from '../../timing.ts'

/** What keeps accounts' assistants from answering, by account id. */
const troubles = new Map<string, AssistantTrouble>()

export const troubleOf = (instanceId: string): AssistantTrouble | null => troubles.get(instanceId) ?? null
export const allTroubles = (): [instanceId: string, trouble: AssistantTrouble][] => [...troubles]

type Listener = (instanceId: string) => unknown
const listeners: Listener[] = []

/** Has something done as soon as an account's assistant can answer again. */
export const whenBack = (listener: Listener): unknown => listeners.push(listener)

/** Tells the window where it is new. */
export function setTrouble(instanceId: string, trouble: AssistantTrouble | null): void {
  if (trouble === troubleOf(instanceId)) return
  console.warn(`🩺 [${instanceId}] O assistente ${trouble ? `não pode responder (${trouble})` : 'volta a responder'}`)
  if (trouble) troubles.set(instanceId, trouble)
  else troubles.delete(instanceId)
  sendIPCToFrontend('assistant-trouble', { instanceId, trouble })
  if (trouble) return
  for (const listener of listeners) inBackground('A volta do assistente', () => listener(instanceId))
}
