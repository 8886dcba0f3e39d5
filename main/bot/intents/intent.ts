import { type Intent, intents, isSought } from '../../../shared/intents.ts'
import type { InstanceSettings } from '../../../shared/settings.ts'
import { matchWithAIRESUMO } from '../llm/index.ts'
import { gistOf } from '../media/index.ts'
import { saysWord, type Turn } from '../turn.ts'

/** The intent that a customer expresses, in a model's judgement or word for word. */
export async function intentIn(turn: Turn): Promise<Intent | undefined> {
  const { instanceId, settings } = turn
  const prompts = activeTexts(settings)
  if (prompts.length === 0) return undefined
  if (settings.IA_PARA_INTENCAO !== true) return intents[prompts.findIndex(prompt => prompt && saysWord(turn, prompt))]
  const intent = await matchWithAIRESUMO({
    message: await gistOf(turn),
    prompts,
    instanceId,
  })
  return intents[intent ?? -1]
}

/** Each text at the place of its intent; those that are switched off or empty leave a gap. */
function activeTexts(settings: InstanceSettings): string[] {
  const texts: string[] = []
  for (const [index, intent] of intents.entries()) {
    if (isSought(settings, intent)) texts[index] = settings[`INTENCAO_${intent}_MENSAGEM`].trim().toLowerCase()
  }
  return texts
}
