import { generateCustomResponse, spokenLanguage } from '../llm/index.ts'
import { forWhatsApp } from '../util/index.ts'
import type { Sentence, Visit } from './calendar.ts'
import { dayInWords } from './rules/dates.ts'

/** What the customer reads; never fails. */
export async function worded(visit: Visit, sentence: Sentence): Promise<string> {
  const isAsItStands = typeof sentence === 'string'
  if (isAsItStands && spokenLanguage(visit.turn.instanceId) === 'pt') return sentence
  const { prompt, clientMessage, otherwise } = isAsItStands ? translated(sentence) : sentence
  return forWhatsApp((await askModel(visit, prompt, clientMessage)) ?? otherwise)
}

/** A text that a model only puts into the shop's language. The words that the dialogue listens to stay. */
export const translated = (text: string): Exclude<Sentence, string> => ({
  prompt: `${text}\n\nEscreva a mensagem acima, inteira e com os mesmos números, no idioma da resposta. Nessa mensagem, as palavras "sair", "SIM" e "NÃO" ficam sem tradução.`,
  otherwise: text,
})

/** How we have understood the customer, as far as he has told what he wants; the next question follows. */
export function noted(visit: Visit, day?: string, hour?: string): string {
  const name = visit.calendar.nameOf?.(visit.booking)
  const when = [day && dayInWords(day, spokenLanguage(visit.turn.instanceId)), hour].filter(Boolean).join(', ')
  return [name && `📌 *${name}*`, when && notedTime(when)].filter(Boolean).join('\n')
}

export const notedTime = (when: string): string => `🗓️ *${when}*`

const askModel = ({ turn: { instanceId } }: Visit, prompt: string, clientMessage = '') =>
  generateCustomResponse({ prompt, clientMessage, instanceId })
