import { models } from './models.ts'
import type { AiEngine, InstanceSettings } from './settings.ts'

/** The settings that hold the engines' keys. */
export const engineKeys = { GPT: 'OPENAI_KEY', GEMINI: 'GEMINI_KEY', GROK: 'GROK_API_KEY' } as const

/** The settings that hold what the owner has told each engine. */
export const engineInstructions = {
  GPT: 'OPENAI_ASSISTANT_INSTRUCTIONS',
  GEMINI: 'GEMINI_PROMPT',
  GROK: 'GROK_PROMPT',
} as const

/** Of another one nobody can tell here. */
const hasKey = (settings: InstanceSettings, engine: AiEngine): boolean =>
  engine === 'Ondrix' || Boolean(settings[engineKeys[engine]])

/** Who writes where this engine is to: without a key it gives way to the one that answers chats. */
export const writerFor = (settings: InstanceSettings, chosen: AiEngine): AiEngine =>
  !hasKey(settings, chosen) && hasKey(settings, settings.AI_SELECTED) ? settings.AI_SELECTED : chosen

/** Whether a model is known to be another engine's. */
export const isOthersModel = (engine: AiEngine, model: string): boolean =>
  Object.entries(models).some(
    ([name, { current, older }]) => name !== engine && (current.includes(model) || Object.hasOwn(older, model)),
  )
