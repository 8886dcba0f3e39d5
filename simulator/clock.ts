import { AsyncResource } from 'node:async_hooks'
import { install } from '@sinonjs/fake-timers'
import { comesToRest } from './rest.ts'

export interface Clock {
  /** Lets this much time pass and everything that became due finish: milliseconds, or "20s", "5m", "24h", "3d". */
  passes(duration: number | string): Promise<void>
  /** Goes forward without anything becoming due, as in a computer that sleeps: timers go on with what they had left. */
  jumps(duration: number | string): Promise<void>
  /** Waits until everything that goes on without the clock has come to an end. */
  rests(): Promise<void>
  now(): Date
  /** Drops all timers, as the end of a process does. */
  clear(): void
}

const UNITS_MS = { ms: 1, s: 1000, m: 60_000, h: 3_600_000, d: 86_400_000 }
const LONGEST_LEAP_MS = 366 * UNITS_MS.d
const BEAT_MS = 10
/** On a busy computer the clock goes slower: what happens in the meantime stays the same. */
const LONGEST_BEAT_MS = 2 * BEAT_MS

const { now } = Date
const stopwatch = performance.now.bind(performance)

let installed: ReturnType<typeof installClock> | undefined

/** Puts this process on a clock that goes like the real one, and faster on demand. */
export function createClock(start: Date | string | number = now()): Clock {
  installed ??= installClock()
  const { fake, leap } = installed
  fake.setSystemTime(new Date(start))
  return {
    passes: duration => leap(inMilliseconds(duration)),
    async jumps(duration) {
      await comesToRest()
      fake.setSystemTime(fake.now + inMilliseconds(duration))
    },
    rests: comesToRest,
    now: () => new Date(fake.now),
    clear() {
      for (const [id, { func }] of fake.timers ?? []) if (!isTimerOfFetch(func)) fake.clearTimeout(id)
    },
  }
}

/** The clock stays for good: `fetch` makes one timer for all its time-outs and never another. */
const isTimerOfFetch = (task: unknown) => String(task).includes('fastNow')

/** Lets promises go on, as they do between two timers of the real clock. */
const afterPromises = () => new Promise<void>(resolve => process.nextTick(resolve))

function installClock() {
  const { setInterval } = globalThis
  const fake = install({
    toFake: ['Date', 'setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'],
    shouldClearNativeTimers: true,
  })
  AbortSignal.timeout = abortAfter
  const { setTimeout } = globalThis
  // Real timers remember what their work belongs to.
  const boundTimeout = (task: () => void, ...rest: [number?]) =>
    setTimeout(isTimerOfFetch(task) ? task : AsyncResource.bind(task), ...rest)
  globalThis.setTimeout = Object.assign(boundTimeout, setTimeout)
  // Caches go by it.
  performance.now = fake.performance.now

  let leaps = Promise.resolve()
  let leaping = 0
  let last = stopwatch()
  setInterval(() => {
    const beat = Math.floor(stopwatch() - last)
    last += beat
    if (!leaping) fake.tick(Math.min(beat, LONGEST_BEAT_MS))
  }, BEAT_MS).unref()

  const nextMoment = () => fake.timerHeap?.peek()?.callAt ?? Infinity

  /** Calls the timers of one moment after another, and lets what they set off finish before the next moment. */
  async function advance(milliseconds: number): Promise<void> {
    const end = fake.now + milliseconds
    await comesToRest()
    while (nextMoment() <= end) {
      const moment = nextMoment()
      while (nextMoment() <= moment) {
        fake.next()
        await afterPromises()
      }
      await comesToRest()
    }
    fake.tick(end - fake.now)
  }

  function leap(milliseconds: number): Promise<void> {
    leaping++
    const done = leaps.then(() => advance(milliseconds)).finally(() => leaping--)
    leaps = done.catch(() => {})
    return done
  }

  return { fake, leap }
}

/** Stands in for `AbortSignal.timeout`, whose own timers are out of reach. */
function abortAfter(milliseconds: number): AbortSignal {
  const controller = new AbortController()
  const reason = new DOMException('The operation was aborted due to timeout', 'TimeoutError')
  setTimeout(() => controller.abort(reason), milliseconds).unref()
  return controller.signal
}

function inMilliseconds(duration: number | string): number {
  const [, amount, unit] = /^(\d+(?:\.\d+)?) ?(ms|s|m|h|d)$/.exec(String(duration)) ?? []
  const milliseconds =
    typeof duration === 'number' ? duration : Number(amount) * UNITS_MS[unit as keyof typeof UNITS_MS]
  if (Number.isNaN(milliseconds)) {
    throw new Error(`"${duration}" is no duration: write 1500, "20s", "5m", "24h" or "3d".`)
  }
  if (milliseconds > LONGEST_LEAP_MS) throw new Error('No more than a year passes at once.')
  return milliseconds
}
