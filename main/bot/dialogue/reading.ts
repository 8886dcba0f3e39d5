import { findOut, noAnswers, OWN_WORDS, questions } from '../llm/index.ts'

type Reading = { answer: string } | { none: keyof typeof noAnswers }

interface Question {
  /** The question as the customer has read it. */
  asked: string
  /** The shop's wish to know: "em que dia ele quer vir". A list to choose from stands here or in the question. */
  tells: string
  /** The form in which the model writes it: "a data, no formato DD/MM/AAAA". Without it his own words count. */
  form?: string
}

/** Has a model read the answer in a customer's words; `unclear` also where no model can tell. */
export async function readAnswer(instanceId: string, words: string, question: Question): Promise<Reading> {
  const reply = await findOut({ instanceId, instructions: instructionsFor(question), text: words })
  return readingFrom(reply ?? '', words, question.form)
}

/** Models like to put an answer into quotation marks, to make it bold, or to end it with a full stop. */
export function readingFrom(reply: string, words: string, form?: string): Reading {
  const said = reply.replace(/^[\s"“”*`]+|(?<![\s"“”*`.])[\s"“”*`.]+$/g, '')
  const names = Object.keys(noAnswers) as (keyof typeof noAnswers)[]
  const none = said ? names.find(name => noAnswers[name] === said) : 'unclear'
  if (none) return { none }
  return { answer: form ? said : words }
}

const instructionsFor = ({ asked, tells, form = OWN_WORDS }: Question): string => `${questions.answer}

A loja perguntou:
"""
${asked}
"""

Ela quer saber ${tells}. Agora é ${timeInWords()}. Se a mensagem do cliente não diz isso, responda apenas com uma destas palavras:
${noAnswers.givesUp}: ele não quer mais continuar
${noAnswers.elsewhere}: ele pergunta ou pede outra coisa
${noAnswers.unclear}: não dá para entender

Se diz, responda apenas com ${form}`

/** "segunda-feira, 4 de janeiro de 2027 às 10:00": so that a model can tell the date of "sexta". */
const timeInWords = (): string =>
  new Intl.DateTimeFormat('pt-BR', { dateStyle: 'full', timeStyle: 'short', timeZone: 'America/Sao_Paulo' }).format(
    Date.now(),
  )
