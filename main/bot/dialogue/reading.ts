import { plainWords } from '../words/index.ts'
import type { Answer, NoAnswer, Words } from './answer.ts'

// What a model is asked about a customer's answer, and what its reply says.

/** How a model is to answer. */
interface Wanted {
  form?: string
  or?: Words
}

/** What a reply may hold in place of an answer: what each word says to the dialogue, and when a model is to write it. */
const usual: Record<string, ['yes' | 'no' | NoAnswer, meaning: string]> = {
  SIM: ['yes', 'ele só concorda'],
  NÃO: ['no', 'ele só recusa, ou não tem nada a dizer'],
  DESISTE: ['givesUp', 'ele não quer mais continuar'],
  PERGUNTA: ['notYet', 'ele pergunta alguma coisa'],
  DEPOIS: [
    'notYet',
    'ele ainda não responde: só cumprimenta, precisa de tempo, ou pede ou conta algo que tem a ver com isso',
  ],
  OUTRO: ['elsewhere', 'ele pede ou conta outra coisa'],
  CONFUSO: ['unclear', 'não dá para entender'],
}
const usualWords: Words = Object.fromEntries(Object.entries(usual).map(([word, [, meaning]]) => [word, meaning]))

/** Models like to put what they are asked for into quotation marks, or to make it bold. */
const unmarked = (text: string): string => text.replace(/^[\s"“”*`]+|(?<![\s"“”*`])[\s"“”*`]+$/g, '')

const lettersOf = (text: string): string => plainWords(text).replaceAll('?', '')

/** What a model has found in the customer's words: his answer, and what he asks or wants besides. */
export function partsOf(reply = '', words: string): { said: string; wish: string } {
  const [said = '', wish = ''] = reply.split(/\n[ \t*"]*TAMB[ÉE]M[*"]*:/).map(unmarked)
  // What a model adds of its own is no wish of his; it may have mended his spelling.
  return { said, wish: lettersOf(words).includes(lettersOf(wish)) ? wish : '' }
}

export function answerFrom(reply: string | undefined, words: string, expects: Wanted): Answer | NoAnswer {
  const { said, wish } = partsOf(reply, words)
  const answer = sortedFrom(said, words, expects)
  if (!wish || typeof answer !== 'object') return answer
  // "Vou chegar mais tarde, tem problema?" makes sense as a whole.
  return { ...answer, wish: answer.is === 'value' && !expects.form ? words : wish }
}

function sortedFrom(said: string, words: string, { form, or = {} }: Wanted): Answer | NoAnswer {
  // Models like to end a word with a full stop.
  const word = said.split(/[\s.:,]/, 1)[0]!
  if (Object.hasOwn(or, word)) return { is: 'other', value: word, rest: said.slice(word.length + 1).trim() }
  const known = word === 'NAO' ? 'NÃO' : word
  const [is] = Object.hasOwn(usual, known) ? usual[known]! : []
  if (is === 'yes' || is === 'no') return { is, value: words }
  if (is || !said) return is ?? 'unclear'
  return { is: 'value', value: form ? said : words }
}

interface Asked extends Wanted {
  asked: string
  words: string
  tells: string
}

export const promptFor = ({ asked, words, tells, form = 'RESPOSTA', or = {} }: Asked): string =>
  `A loja escreveu a um cliente pelo WhatsApp:
"""
${asked}
"""
O cliente respondeu:
"""
${words}
"""
A loja quer saber ${tells}. Se a resposta diz isso, responda apenas com ${form}.

Se não diz, responda apenas com a palavra que couber, em maiúsculas e sem traduzir:
${Object.entries({ ...or, ...usualWords, ...or })
  .map(([word, meaning]) => `${word}: ${meaning}`)
  .join('\n')}

Se ele responde e, além disso, pergunta ou pede outra coisa, copie essa parte em mais uma linha, depois de "TAMBÉM: ".`
