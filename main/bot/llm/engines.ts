import type { Engine } from './engine.ts'
import { gemini } from './google/index.ts'
import { grok } from './grok/index.ts'
import { ondrix } from './ondrix/index.ts'
import { openai } from './openai/index.ts'

export const engines: Engine[] = [openai, gemini, grok, ondrix]

/** By the exact value of `AI_SELECTED`. */
export const engineNamed = (name?: string): Engine | undefined => engines.find(engine => engine.name === name)

/** An engine for everything: OpenAI stands in for one that nobody knows, and for each thing that one cannot do. */
export const completeEngine = (name?: string) => ({ ...openai, ...engineNamed(name) })

/** How an engine answers a chat; here its name may be in capitals or not. */
export function getHandler(name = ''): Engine['reply'] {
  const engine = engines.find(engine => engine.name.toUpperCase() === name.toUpperCase())
  if (!engine) throw new Error(`O modelo de IA '${name}' não está configurado`)
  return engine.reply
}
