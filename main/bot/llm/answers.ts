import type { OpenAI } from 'openai'
import { withoutLooseEnd } from '../util/index.ts'
import { Declined } from './requests.ts'

/** What can be used of an answer that was cut off: its whole sentences, unless only the whole text is of use. */
export function usablePart(text: string, isWhole?: boolean): string {
  if (isWhole) throw new Error('O modelo não escreveu o texto até o fim')
  return withoutLooseEnd(text)
}

/** What the model says in a chat completion. */
export function completionText({ choices }: OpenAI.ChatCompletion, isWhole?: boolean): string | undefined {
  const { message, finish_reason } = choices[0]!
  if (message.refusal) throw new Declined(message.refusal)
  const text = message.content ?? undefined
  return text && finish_reason === 'length' ? usablePart(text, isWhole) : text
}
