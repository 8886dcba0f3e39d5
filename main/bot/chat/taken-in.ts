import * as v from 'valibot'
import type { WaMessage } from '../../../shared/whatsapp.ts'
import { LatestMap } from '../../latest-map.ts'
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
  /** Nothing is kept of it but that it came. */
  isPassword: v.optional(v.boolean()),
})
export type TakenIn = v.InferOutput<typeof takenInForm>

const takenIn = journal(
  'unanswered',
  stored => (v.is(takenInForm, stored) ? stored : undefined),
  () => new LatestMap<string, TakenIn>(),
)

export function takeIn({ instanceId, chatId }: ChatAddress, msg: WaMessage, isPassword: boolean): void {
  const id = msg.key.id!
  const messages = takenIn.entries(instanceId)
  const { times = 0, isTold } = messages.get(id) ?? {}
  const kept = isPassword ? { msg: { ...msg, message: undefined }, isPassword } : { msg }
  messages.set(id, { chatId, ...kept, times: times + 1, isTold })
  takenIn.changed(instanceId, [id])
}

/** Notes that the flows have got a message; false where they have had it before. */
export function tellOnce(instanceId: string, { key: { id } }: WaMessage): boolean {
  const message = takenIn.entries(instanceId).get(id!)
  if (!message) return true
  if (message.isTold) return false
  message.isTold = true
  takenIn.changed(instanceId, [id!])
  return true
}

/** Nobody has to do anything with these messages any more. */
export function seenTo(instanceId: string, msgs: Pick<WaMessage, 'key'>[]): void {
  const messages = takenIn.entries(instanceId)
  const ids = msgs.flatMap(({ key }) => (messages.delete(key.id!) ? key.id! : []))
  if (ids.length > 0) takenIn.changed(instanceId, ids)
}

/** The process ends as it should: what is left is no reason for it. */
export function clearOfCrashes(instanceId: string): void {
  const messages = takenIn.entries(instanceId)
  for (const message of messages.values()) message.times = 0
  takenIn.changed(instanceId, [...messages.keys()])
}

export const allTakenIn = (instanceId: string): TakenIn[] => [...takenIn.entries(instanceId).values()]
