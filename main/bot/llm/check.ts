import type { AssistantTrouble } from '../../../shared/assistant.ts'
import type { AiEngine, InstanceSettings } from '../../../shared/settings.ts'
import { config } from '../../config.ts'
import { settings } from '../../state.ts'
import { usableKey } from './clients.ts'
import { engineNamed } from './engines.ts'
import { watchedFetch } from './health.ts'
import { setTrouble, troubleOf } from './troubles.ts'

interface ModelList {
  address: string
  key: 'OPENAI_KEY' | 'GROK_API_KEY' | 'GEMINI_KEY'
  headers: (key: string) => Record<string, string>
}

const bearer = (key: string) => ({ Authorization: `Bearer ${key}` })

/** Where each service lists its models, which costs nothing. Ondrix has no such list. */
const lists: Partial<Record<AiEngine, ModelList>> = {
  GPT: { address: `${config.PEXARO_OPENAI_URL}/models`, key: 'OPENAI_KEY', headers: bearer },
  GROK: { address: `${config.PEXARO_XAI_URL}/models`, key: 'GROK_API_KEY', headers: bearer },
  GEMINI: {
    address: `${config.PEXARO_GEMINI_URL}/v1beta/models?pageSize=1`,
    key: 'GEMINI_KEY',
    headers: key => ({ 'x-goog-api-key': key }),
  },
}

/** Asks the service of an account's engine whether it would answer. */
export async function findTrouble(instanceId: string): Promise<AssistantTrouble | null> {
  const record = settings.get(instanceId)
  try {
    if (!record) setTrouble(instanceId, null)
    else if (['balance', 'service'].includes(troubleOf(instanceId)!)) await askOneWord(instanceId, record)
    else await askForModels(instanceId, record)
  } catch (error) {
    console.error('❌ O serviço do assistente não respondeu à consulta:', error)
  }
  return troubleOf(instanceId)
}

/** Only a model shows whether there is balance again, or an end of an outage. Until then, the question costs nothing. */
const askOneWord = (instanceId: string, { AI_SELECTED }: InstanceSettings) =>
  engineNamed(AI_SELECTED).ask?.({ instanceId, instructions: 'Responda só com "Oi".', text: 'Oi' })

const PATIENCE_MS = 30_000

async function askForModels(instanceId: string, record: InstanceSettings): Promise<void> {
  const list = lists[record.AI_SELECTED]
  if (!list) return
  const key = keyToSend(record[list.key])
  if (!key) return setTrouble(instanceId, 'key')
  const ask = watchedFetch(record.AI_SELECTED, instanceId)
  await ask(list.address, { headers: list.headers(key), signal: AbortSignal.timeout(PATIENCE_MS) })
}

function keyToSend(key: string): string | undefined {
  try {
    return usableKey(key)
  } catch {
    return undefined
  }
}
