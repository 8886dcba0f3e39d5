import { hasTemperature, models } from '../../../shared/models.ts'
import type { InstanceSettings } from '../../../shared/settings.ts'

/** What each engine's dialog works on, as it shows when the dialog opens. Nothing of it counts until it is saved. */
export const copies = {
  GPT: (settings: InstanceSettings) => ({
    OPENAI_KEY: settings.OPENAI_KEY ?? '',
    OPENAI_ASSISTANT_INSTRUCTIONS: settings.OPENAI_ASSISTANT_INSTRUCTIONS ?? '',
    OPENAI_AI_MODEL: settings.OPENAI_AI_MODEL || models.GPT.initial,
    OPENAI_TEMPERATURE: settings.OPENAI_TEMPERATURE,
    OPENAI_HISTORY_CACHE: (Number(settings.OPENAI_HISTORY_CACHE) || 10) as number | undefined,
  }),
  GEMINI: (settings: InstanceSettings) => ({
    GEMINI_KEY: settings.GEMINI_KEY ?? '',
    GEMINI_MODEL: settings.GEMINI_MODEL || models.GEMINI.initial,
    GEMINI_PROMPT: settings.GEMINI_PROMPT ?? '',
  }),
  GROK: (settings: InstanceSettings) => ({
    GROK_API_KEY: settings.GROK_API_KEY ?? '',
    GROK_PROMPT: settings.GROK_PROMPT ?? '',
    GROK_MODEL: settings.GROK_MODEL ?? '',
  }),
}

export type Copy<E extends keyof typeof copies> = ReturnType<(typeof copies)[E]>

/** A model without a temperature to set is stored with the makers' usual one. */
export const withModel = (name: string): Partial<Copy<'GPT'>> =>
  hasTemperature(name) ? { OPENAI_AI_MODEL: name } : { OPENAI_AI_MODEL: name, OPENAI_TEMPERATURE: 1 }
