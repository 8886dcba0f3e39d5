import type { AssistantTrouble } from '../../../../shared/assistant.ts'
import type { InstanceSettings } from '../../../../shared/settings.ts'
import { config } from '../../../config.ts'
import { settings } from '../../../state.ts'
import { patientFetch, usableKey } from '../clients.ts'

/** An engine's list of models, which costs nothing. Ondrix has none. */
const lists: Partial<Record<string, (instance: InstanceSettings) => Promise<Response>>> = {
  GPT: ({ OPENAI_KEY }) => listFrom(`${config.PEXARO_OPENAI_URL}/models`, bearer(OPENAI_KEY)),
  GROK: ({ GROK_API_KEY }) => listFrom(`${config.PEXARO_XAI_URL}/models`, bearer(GROK_API_KEY)),
  GEMINI: ({ GEMINI_KEY }) =>
    listFrom(`${config.PEXARO_GEMINI_URL}/v1beta/models?pageSize=1`, { 'x-goog-api-key': usableKey(GEMINI_KEY) }),
}

const PATIENCE_MS = 15_000

const bearer = (key: string) => ({ Authorization: `Bearer ${usableKey(key)}` })
const listFrom = (address: string, headers: Record<string, string>) =>
  patientFetch(address, { headers, signal: AbortSignal.timeout(PATIENCE_MS) })

/** Asks the service of an account's engine whether it would answer. */
export async function findTrouble(instanceId: string): Promise<AssistantTrouble | null> {
  const instance = settings.get(instanceId)
  const list = instance && lists[instance.AI_SELECTED]
  if (!list) return null
  try {
    const { status } = await list(instance)
    if (status === 402) return 'balance'
    if (status >= 500) return 'service'
    return status >= 400 && status !== 429 ? 'key' : null
  } catch (error) {
    console.error('❌ O serviço do assistente não pôde ser consultado:', error)
    return 'service'
  }
}
