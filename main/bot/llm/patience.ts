import { AsyncLocalStorage } from 'node:async_hooks'
import { MINUTE_MS, SECOND_MS } from '../../../shared/units.ts'
import { after } from '../../timing.ts'
import { ServiceError } from './failures.ts'

/** How long a model has for something. */
export const patience = {
  /** What a customer waits for beside his answer. */
  beside: 30 * SECOND_MS,
  /** An answer, a message that the shop sends of its own accord, a picture, speech. */
  usual: 2 * MINUTE_MS,
  /** The longest that a customer waits, with every repeat. His files and recordings may take all of it. */
  customer: 5 * MINUTE_MS,
  /** A part of what the owner trains the assistant with. */
  training: 10 * MINUTE_MS,
}

const ends = new AsyncLocalStorage<AbortSignal>()

/** The signal that ends the work under way; none outside `within`. */
export const endOfPatience = (): AbortSignal | undefined => ends.getStore()

/** Gives up some work with a model after this long, and with it each of its requests, however often it is repeated. */
export async function within<T>(milliseconds: number, work: () => Promise<T>): Promise<T> {
  const end = new AbortController()
  const failure = Promise.withResolvers<never>()
  const timer = after(milliseconds, () => {
    const error = new ServiceError({ code: 'ETIMEDOUT', message: 'O serviço não respondeu a tempo' })
    end.abort(error)
    failure.reject(error)
  })
  try {
    return await Promise.race([ends.run(end.signal, work), failure.promise])
  } finally {
    timer.cancel()
  }
}
