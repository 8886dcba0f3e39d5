import type { InstanceSettings } from '../../shared/settings.ts'

/** The engines that the owner can choose, each with the settings that it cannot answer without. */
const needs = {
  GPT: ['OPENAI_KEY'],
  GEMINI: ['GEMINI_KEY', 'GEMINI_PROMPT'],
  GROK: ['GROK_API_KEY', 'GROK_PROMPT'],
} satisfies Record<string, (keyof InstanceSettings)[]>

export type ChatEngine = keyof typeof needs
export const chatEngines = Object.keys(needs) as ChatEngine[]

export const isChatEngine = (name: string): name is ChatEngine => chatEngines.includes(name as ChatEngine)

export const isSetUp = (settings: InstanceSettings, engine: ChatEngine): boolean =>
  needs[engine].every(key => settings[key as keyof InstanceSettings])

/** Whether a phone may be connected: somebody has to answer it, whichever engine is chosen at the moment. */
export const hasEngine = (settings: InstanceSettings): boolean => chatEngines.some(engine => isSetUp(settings, engine))
