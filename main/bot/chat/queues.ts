import { delay } from '../../timing.ts'
import { type ChatAddress, WorkMap } from './chat-map.ts'

/** Runs each chat's jobs in order. With `patienceMs`, a job waits no longer than that for the one before it. */
export function createQueues(patienceMs?: number) {
  const newest = new WorkMap<Promise<unknown>>()
  const inOrder = <T>(chat: ChatAddress, work: () => Promise<T>): Promise<T> => {
    const earlier = newest.get(chat)
    const done = earlier ? atMost(earlier, patienceMs).then(work, work) : work()
    newest.set(chat, done)
    const leaves = () => {
      if (newest.get(chat) === done) newest.delete(chat)
    }
    done.then(leaves, leaves)
    return done
  }
  return Object.assign(inOrder, { isBusy: (instanceId: string) => newest.entries(instanceId).length > 0 })
}

const atMost = (work: Promise<unknown>, milliseconds?: number) =>
  milliseconds === undefined ? work : Promise.race([work, delay(milliseconds)])
