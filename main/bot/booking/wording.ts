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

/** How we have understood a day and an hour; the next question follows. */
export const noted = ({ turn }: Visit, day: string, hour?: string): string =>
  `🗓️ *${dayInWords(day, spokenLanguage(turn.instanceId))}${hour ? `, ${hour}` : ''}*`

/** A value that the model finds in the customer's words, as the prompt asks for it; undefined where it gives none. */
export const extracted = (visit: Visit, prompt: string): Promise<string | undefined> => askModel(visit, prompt)

const askModel = ({ turn: { instanceId, AI_SELECTED } }: Visit, prompt: string, clientMessage = '') =>
  generateCustomResponse({ prompt, clientMessage, instanceId, AI_SELECTED })
