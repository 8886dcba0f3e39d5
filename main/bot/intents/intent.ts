import type { InstanceSettings } from '../../../shared/settings.ts'
import { settings } from '../../state.ts'
import { matchWithAIRESUMO } from '../llm/index.ts'
import type { Turn } from '../turn.ts'

/** What the owner's staff wants to hear of, as the settings number it. */
export type Intent = 1 | 2 | 3

const intents: Intent[] = [1, 2, 3]

/** The intent that a customer expresses, in a model's judgement or word for word. */
export async function intentIn({ instanceId, AI_SELECTED, text }: Turn): Promise<Intent | undefined> {
  const instance = settings.get(instanceId)!
  const prompts = activeTexts(instance)
  if (prompts.length === 0) return undefined
  if (instance.IA_PARA_INTENCAO !== true) return intents[prompts.indexOf(text.trim())]
  return intents[(await matchWithAIRESUMO({ message: text, prompts, instanceId, AI_SELECTED })) ?? -1]
}

/** Each text at the place of its intent; those that are switched off or empty leave a gap. */
function activeTexts(instance: InstanceSettings): string[] {
  const texts: string[] = []
  for (const [index, intent] of intents.entries()) {
    const text = instance[`INTENCAO_${intent}_MENSAGEM`].trim().toLowerCase()
    if (instance[`INTENCAO_${intent}_ATIVO`] && text) texts[index] = text
  }
  return texts
}
