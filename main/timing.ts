/** Starts work that nobody waits for; a failure is logged and stops nothing else. */
export function inBackground(name: string, work: () => unknown): void {
  const fails = (error: unknown) => console.error(`❌ ${name}:`, error)
  try {
    const done = work()
    if (done instanceof Promise) done.catch(fails)
  } catch (error) {
    fails(error)
  }
}

/**
 * Does something again and again until the function that comes back is called. No round begins before the last one is
 * over.
 */
export function inRounds(name: string, milliseconds: number, work: () => unknown): () => void {
  let isBusy = false
  const round = async () => {
    isBusy = true
    try {
      await work()
    } finally {
      isBusy = false
    }
  }
  const timer = setInterval(() => isBusy || inBackground(name, round), milliseconds)
  return () => clearInterval(timer)
}

/** Runs what is done with the same thing in order, also after a failure, and remembers nothing of it afterwards. */
export function createOrder() {
  const newest = new Map<string, Promise<unknown>>()
  return async <T>(thing: string, work: () => Promise<T>): Promise<T> => {
    const done = (newest.get(thing) ?? Promise.resolve()).then(work, work)
    newest.set(thing, done)
    try {
      return await done
    } finally {
      if (newest.get(thing) === done) newest.delete(thing)
    }
  }
}

export const delay = (milliseconds: number): Promise<void> => new Promise(resolve => after(milliseconds, resolve))

/** Does some work, and again after each of the pauses while it fails for a reason that may pass. */
export async function persist<T>(
  work: () => Promise<T>,
  pausesMs: number[],
  mayPass: (error: unknown) => boolean,
): Promise<T> {
  for (const pauseMs of pausesMs) {
    try {
      return await work()
    } catch (error) {
      if (!mayPass(error)) throw error
      console.warn(`⏳ Nova tentativa em ${Math.round(pauseMs / 1000)} s:`, error)
    }
    await delay(pauseMs)
  }
  return work()
}

const LONGEST_TIMER_MS = 2 ** 31 - 1

/** What is planned with `after`. */
export interface Timer {
  cancel(): void
}

/**
 * Does something after a delay of any length: beyond 24.8 days a plain timer fires at once. A delay that is no number,
 * as of a field left empty, is none.
 */
export function after(milliseconds: number, task: () => void): Timer {
  let timeout: NodeJS.Timeout
  const wait = (left: number) => {
    timeout =
      left > LONGEST_TIMER_MS ? setTimeout(wait, LONGEST_TIMER_MS, left - LONGEST_TIMER_MS) : setTimeout(task, left)
  }
  wait(Math.max(milliseconds || 0, 0))
  return { cancel: () => clearTimeout(timeout) }
}
