import type { OpenAI } from 'openai'
import { withoutLooseEnd } from '../util/index.ts'
import { Declined } from './requests.ts'

/** What the model says in a chat completion, up to its last whole sentence where the answer was cut off. */
export function completionText({ choices }: OpenAI.ChatCompletion): string | undefined {
  const { message, finish_reason } = choices[0]!
  if (message.refusal) throw new Declined(message.refusal)
  const text = message.content ?? undefined
  return text && finish_reason === 'length' ? withoutLooseEnd(text) : text
}
