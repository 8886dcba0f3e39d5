import { delay } from '../../timing.ts'
import { type ChatAddress, WorkMap } from './chat-map.ts'

type Work = () => Promise<unknown>

/** Runs each chat's jobs in order. With `patienceMs`, a job waits no longer than that for the one before it. */
export function createQueues(patienceMs?: number) {
  const newest = new WorkMap<Promise<unknown>>()
  const inOrder = async (chat: ChatAddress, work: Work): Promise<void> => {
    const earlier = newest.get(chat)
    const done = earlier ? atMost(earlier, patienceMs).then(work, work) : work()
    newest.set(chat, done)
    try {
      await done
    } finally {
      if (newest.get(chat) === done) newest.delete(chat)
    }
  }
  return Object.assign(inOrder, { isBusy: (instanceId: string) => newest.entries(instanceId).length > 0 })
}

const atMost = (work: Promise<unknown>, milliseconds?: number) =>
  milliseconds === undefined ? work : Promise.race([work, delay(milliseconds)])
