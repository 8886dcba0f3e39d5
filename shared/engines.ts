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

/** The key with which an account's chats are answered. Ondrix has none. */
export const keyOf = (settings: InstanceSettings): string | undefined =>
  settings.AI_SELECTED === 'Ondrix' ? undefined : settings[engineKeys[settings.AI_SELECTED]]

/** Whether chats are answered with the same engine and key. */
export const usesSameService = (one: InstanceSettings, other: InstanceSettings): boolean =>
  one.AI_SELECTED === other.AI_SELECTED && keyOf(one) === keyOf(other)

/** Whether an engine has a key. Ondrix is taken to have one. */
const hasKey = (settings: InstanceSettings, engine: AiEngine): boolean =>
  engine === 'Ondrix' || Boolean(settings[engineKeys[engine]])

/** The engine that writes where this one was chosen: without a key it gives way to the one that answers chats. */
export const writerFor = (settings: InstanceSettings, chosen: AiEngine): AiEngine =>
  !hasKey(settings, chosen) && hasKey(settings, settings.AI_SELECTED) ? settings.AI_SELECTED : chosen

/** Whether a model is known to be another engine's. */
export const isOthersModel = (engine: AiEngine, model: string): boolean =>
  Object.entries(models).some(
    ([name, { current, older }]) => name !== engine && (current.includes(model) || Object.hasOwn(older, model)),
  )
