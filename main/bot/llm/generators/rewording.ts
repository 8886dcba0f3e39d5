import type { AiEngine } from '../../../../shared/settings.ts'
import { forWhatsApp } from '../../util/index.ts'
import { questions } from '../questions.ts'
import { keepsFacts } from './facts.ts'
import { type ModelSetting, write } from './writing.ts'

export interface Rewording {
  instanceId: string
  /** As it stands. */
  text: string
  /** The engine that writes, in place of the one that answers the account's chats. */
  AI_SELECTED?: AiEngine
}

/** Gives a text in a model's words, or as it stands where that has changed a link or a number. Raises where the model fails. */
export async function reword({ text, ...caller }: Rewording, manner: string, model?: ModelSetting): Promise<string> {
  const instructions = `${questions.rewording} ${manner} Mantenha os links, os números, as datas e as listas exatamente como estão. Responda apenas com o texto.`
  const reworded = forWhatsApp(await write({ ...caller, instructions, text, model }))
  if (keepsFacts(text, reworded)) return reworded
  console.warn('📝 O modelo mudou um link, um número ou uma data: o texto vai como está')
  return text
}
