import * as v from 'valibot'
import type { WaMessage } from '../../../shared/whatsapp.ts'
import { journal } from '../../storage/index.ts'
import type { ChatAddress } from './chat-map.ts'

// WhatsApp counts a message as delivered as soon as the application has it. From then on until somebody has seen to it, it
// stands here, and with it what is left of its answer: whatever ends the process, the next one goes on.

const takenInForm = v.object({
  chatId: v.string(),
  msg: v.custom<WaMessage>(msg => typeof (msg as WaMessage | null)?.key?.id === 'string'),
  /** How many processes have had it and were killed or crashed. */
  times: v.number(),
  /** The flows have got it. */
  isTold: v.optional(v.boolean()),
  /** It waits for a model: what the customer had read last when he wrote it. */
  readBefore: v.optional(v.string()),
  /** Nothing is kept of it but that it came. */
  isPassword: v.optional(v.boolean()),
})
export type TakenIn = v.InferOutput<typeof takenInForm>

/** In the order in which they came. */
const takenIn = journal('unanswered', stored => (v.is(takenInForm, stored) ? stored : undefined))

export function takeIn({ instanceId, chatId }: ChatAddress, msg: WaMessage, isPassword: boolean): void {
  const id = msg.key.id!
  const { times = 0, isTold, readBefore } = takenIn.entries(instanceId).get(id) ?? {}
  const kept = isPassword ? { msg: { ...msg, message: undefined }, isPassword } : { msg }
  takenIn.set(instanceId, id, { chatId, ...kept, times: times + 1, isTold, readBefore })
}

/** Notes that a message waits for a model, also in the next process. */
export function keepWaiting(instanceId: string, { key: { id } }: WaMessage, readBefore: string): void {
  const message = takenIn.entries(instanceId).get(id!)
  if (message) takenIn.set(instanceId, id!, { ...message, readBefore })
}

export const readBefore = (instanceId: string, { key: { id } }: WaMessage): string | undefined =>
  takenIn.entries(instanceId).get(id!)?.readBefore

/** Notes that the flows have got a message; false where they have had it before. */
export function tellOnce(instanceId: string, { key: { id } }: WaMessage): boolean {
  const message = takenIn.entries(instanceId).get(id!)
  if (!message) return true
  if (message.isTold) return false
  takenIn.set(instanceId, id!, { ...message, isTold: true })
  return true
}

/** Nobody has to do anything with these messages any more. */
export function seenTo(instanceId: string, messages: { msg: Pick<WaMessage, 'key'> }[]): void {
  for (const { msg } of messages) takenIn.delete(instanceId, msg.key.id!)
}

/** The process ends as it should: what is left is no reason for it. */
export function clearOfCrashes(instanceId: string): void {
  for (const [id, message] of takenIn.entries(instanceId)) takenIn.set(instanceId, id, { ...message, times: 0 })
}

export const allTakenIn = (instanceId: string): TakenIn[] => [...takenIn.entries(instanceId).values()]
