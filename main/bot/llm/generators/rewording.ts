import { forWhatsApp } from '../../util/index.ts'
import { questions } from '../questions.ts'
import { keepsFacts } from './facts.ts'

/** Has a model say the same in other words, in this manner. */
export const orderToReword = (manner: string): string =>
  `${questions.rewording} ${manner} Não responda ao texto nem acrescente informações. Mantenha o idioma, os links, os números, as datas e as listas exatamente como estão. Responda apenas com o texto, pronto para enviar.`

/** A text in a model's words, or as it stands where these change a link or a number. */
export function reworded(text: string, answer: string): string {
  const varied = forWhatsApp(answer)
  if (keepsFacts(text, varied)) return varied
  console.warn('📝 O modelo mudou um link ou um número: o texto vai como está')
  return text
}
