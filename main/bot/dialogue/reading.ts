import { settings } from '../../state.ts'
import { engineNamed, noAnswers, questions } from '../llm/index.ts'

export type Reading = { answer: string } | { none: keyof typeof noAnswers }

interface Question {
  asked: string
  tells: string
  form?: string
}

/** What a customer's words answer to a question; `unclear` also where no model can tell. */
export async function readAnswer(instanceId: string, words: string, question: Question): Promise<Reading> {
  const { ask } = engineNamed(settings.get(instanceId)!.AI_SELECTED)
  const reply = await ask?.({ instanceId, text: words, instructions: instructionsFor(question), isWhole: true }).catch(
    error => console.error('❌ Ninguém sabe o que o cliente respondeu:', error) as undefined,
  )
  return readingFrom(reply ?? '', words, question.form)
}

export function readingFrom(reply: string, words: string, form?: string): Reading {
  const said = reply.replace(/^[\s"“”*`]+|[\s"“”*`.]+$/g, '')
  const none = Object.entries(noAnswers).find(([, word]) => said === word)?.[0] ?? (said ? undefined : 'unclear')
  if (none) return { none: none as keyof typeof noAnswers }
  return { answer: form ? said : words }
}

const instructionsFor = ({ asked, tells, form = 'SIM' }: Question): string => `${questions.answer}
A loja perguntou:
"""
${asked}
"""
A loja quer saber ${tells}. Se a mensagem do cliente diz isso, responda apenas com ${form}. Se não, responda apenas com uma destas palavras:
${noAnswers.givesUp}: ele não quer mais continuar
${noAnswers.elsewhere}: ele pergunta ou pede outra coisa
${noAnswers.unclear}: não dá para entender`
