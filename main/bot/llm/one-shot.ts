import type { AiEngine, InstanceSettings } from '../../../shared/settings.ts'
import { settings } from '../../state.ts'
import type { Question } from './engine.ts'
import { engineNamed } from './engines.ts'

/** Who asks, and whom. */
export interface Caller {
  instanceId: string
  AI_SELECTED: AiEngine
  isWhole?: boolean
}

/** How a service puts its question, beside the text: what differs between the services that ask a model just once. */
export interface OneShot extends Pick<Question, 'temperature' | 'neutral'> {
  instructions: (language: string) => string
  /** The setting that names the model, for engines that take another one than for the chats. */
  model?: Partial<Record<AiEngine, ModelSetting>>
  /** The name that the question comes under, for all engines whose requests name somebody or for some. */
  label?: string | Partial<Record<AiEngine, string>>
}

type ModelSetting = keyof Pick<InstanceSettings, 'MODEL_IA_FOLLOW_UP' | 'MODEL_IA_DISPARO_INTELIGENTE'>

/** What the engine says to one question, outside every conversation; nothing when it takes none. */
export async function askOnce(service: OneShot, text: string, caller: Caller): Promise<string | undefined> {
  const { instanceId, AI_SELECTED, isWhole } = caller
  const { model, label, temperature, neutral } = service
  const instance = settings.get(instanceId)!
  const modelSetting = model?.[AI_SELECTED]
  const answer = await engineNamed(AI_SELECTED)?.ask?.({
    text,
    instanceId,
    instructions: service.instructions(instance.LANG),
    model: modelSetting && instance[modelSetting],
    label: typeof label === 'string' ? label : label?.[AI_SELECTED],
    temperature,
    neutral,
    isWhole,
  })
  return answer
}
