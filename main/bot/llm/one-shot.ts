import { isOthersModel, writerFor } from '../../../shared/engines.ts'
import type { AiEngine, InstanceSettings } from '../../../shared/settings.ts'
import { settings } from '../../state.ts'
import type { Question } from './engine.ts'
import { engineNamed } from './engines.ts'

/** Who asks. */
export interface Caller {
  instanceId: string
  /** The engine that answers, in place of the one that answers the account's chats. */
  AI_SELECTED?: AiEngine
  isWhole?: boolean
}

/** How a service puts its question, beside the text: what differs between the services that ask a model just once. */
export interface OneShot extends Pick<Question, 'temperature' | 'neutral' | 'isWhole'> {
  instructions: (language: string) => string
  /** The setting that names the model, for engines that take another one than for the chats. */
  model?: Partial<Record<AiEngine, ModelSetting>>
  /** Stands in the log, and in the requests of engines that name who asks. */
  name: string
  isNamelessFor?: AiEngine
}

type ModelSetting = keyof Pick<InstanceSettings, 'MODEL_IA_FOLLOW_UP' | 'MODEL_IA_DISPARO_INTELIGENTE'>

/** What the engine says to one question, outside every conversation; nothing when it takes none. */
export async function askOnce(service: OneShot, text: string, caller: Caller): Promise<string | undefined> {
  const { instanceId } = caller
  const { model, name, isNamelessFor, temperature, neutral } = service
  const record = settings.get(instanceId)!
  const writer = writerFor(record, caller.AI_SELECTED ?? record.AI_SELECTED)
  const modelSetting = model?.[writer]
  const chosen = modelSetting && record[modelSetting]
  return engineNamed(writer).ask?.({
    text,
    instanceId,
    instructions: service.instructions(record.LANG),
    model: chosen && isOthersModel(writer, chosen) ? undefined : chosen,
    label: isNamelessFor === writer ? undefined : name,
    temperature,
    neutral,
    isWhole: caller.isWhole ?? service.isWhole,
  })
}
