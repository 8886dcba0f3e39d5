import type { InstanceSettings } from './settings.ts'

/** What the owner's staff wants to hear of, as the settings number it. */
export const intents = [1, 2, 3] as const
export type Intent = (typeof intents)[number]

/** Whether anybody looks out for it: its switch is on, and there is a text that tells what it is. */
export const isSought = (settings: InstanceSettings, intent: Intent): boolean =>
  settings[`INTENCAO_${intent}_ATIVO`] && settings[`INTENCAO_${intent}_MENSAGEM`].trim() !== ''
