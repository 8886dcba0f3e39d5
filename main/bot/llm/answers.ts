import type { OpenAI } from 'openai'
import { withoutLooseEnd } from '../util/index.ts'
import { Declined, ServiceError } from './failures.ts'

/** What can be used of an answer: where it was cut off, its whole sentences, unless only the whole text is of use. */
export function usable(text: string | null | undefined, isCut: boolean, isWhole?: boolean): string {
  if (!text?.trim()) throw new ServiceError({ message: 'O modelo não deu resposta' })
  if (!isCut) return text.trim()
  if (isWhole) throw new Error('O modelo não escreveu o texto até o fim')
  return withoutLooseEnd(text.trim())
}

/** What the model says in a chat completion. */
export function completionText({ choices }: OpenAI.ChatCompletion, isWhole?: boolean): string {
  const { message, finish_reason } = choices[0]!
  if (message.refusal) throw new Declined(message.refusal)
  return usable(message.content, finish_reason === 'length', isWhole)
}
