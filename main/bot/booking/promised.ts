import * as v from 'valibot'
import { now } from '../../clock.ts'
import { journal } from '../../storage/index.ts'
import type { ChatAddress } from '../chat/index.ts'
import type { Booking } from './types.ts'

// Who has read that he is booked without an answer to the last question believes it, also when the application is closed
// before that.

interface Promised {
  /** When he was asked. */
  at: number
  booking: Booking
}

const form = v.looseObject({
  at: v.number(),
  booking: v.looseObject({ etapa: v.literal('observacao'), data: v.string(), hora: v.string() }),
})

const promised = journal('bookings', stored => (v.is(form, stored) ? (stored as object as Promised) : undefined))

/** Notes where a customer's booking stands. */
export function notePromise({ instanceId, chatId }: ChatAddress, booking?: Booking): void {
  const all = promised.entries(instanceId)
  if (booking?.etapa === 'observacao') all.set(chatId, { at: now(), booking })
  else if (!all.delete(chatId)) return
  promised.changed(instanceId, [chatId])
}

export const allPromised = (instanceId: string): [chatId: string, promise: Promised][] => [
  ...promised.entries(instanceId),
]
