import { install } from '@sinonjs/fake-timers'
import { createStillness } from './stillness.ts'

export interface Clock {
  /** Lets this much time pass and everything that became due finish: milliseconds, or "20s", "5m", "24h", "3d". */
  passes(duration: number | string): Promise<void>
  /** Waits until everything that goes on without the clock has come to an end. */
  rests(): Promise<void>
  now(): Date
  uninstall(): void
}

const UNITS_MS = { ms: 1, s: 1000, m: 60_000, h: 3_600_000, d: 86_400_000 }
const BEAT_MS = 10

/** Puts this process on a clock that goes like the real one, and faster on demand. */
export function createClock(start: Date | string = new Date()): Clock {
  const { setInterval, clearInterval } = globalThis
  const fake = install({
    now: new Date(start),
    toFake: ['Date', 'setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'],
    shouldClearNativeTimers: true,
  })
  const { timeout } = AbortSignal
  AbortSignal.timeout = abortAfter
  const stillness = createStillness()
  let leaps: Promise<void> = Promise.resolve()
  let leaping = 0

  let last = performance.now()
  const heart = setInterval(() => {
    const beat = Math.floor(performance.now() - last)
    last += beat
    if (!leaping) fake.tick(beat)
  }, BEAT_MS)

  /** Calls one timer after another, each at its moment, and lets what it set off finish before the next. */
  async function leap(milliseconds: number): Promise<void> {
    const end = fake.now + milliseconds
    await stillness.comes()
    while ((fake.timerHeap?.peek()?.callAt ?? Infinity) <= end) {
      fake.next()
      await stillness.comes()
    }
    fake.tick(end - fake.now)
  }

  return {
    passes(duration) {
      leaping++
      leaps = leaps
        .catch(() => {})
        .then(() => leap(inMilliseconds(duration)))
        .finally(() => leaping--)
      return leaps
    },
    rests: stillness.comes,
    now: () => new Date(fake.now),
    uninstall() {
      clearInterval(heart)
      stillness.close()
      AbortSignal.timeout = timeout
      fake.uninstall()
    },
  }
}

/** Like the original, whose timers are out of reach. */
function abortAfter(milliseconds: number): AbortSignal {
  const controller = new AbortController()
  const reason = new DOMException('The operation was aborted due to timeout', 'TimeoutError')
  setTimeout(() => controller.abort(reason), milliseconds).unref()
  return controller.signal
}

function inMilliseconds(duration: number | string): number {
  if (typeof duration === 'number') return duration
  const [, amount, unit] = /^(\d+(?:\.\d+)?) ?(ms|s|m|h|d)$/.exec(duration) ?? []
  if (!amount) throw new Error(`"${duration}" is no duration: write 1500, "20s", "5m", "24h" or "3d".`)
  return Number(amount) * UNITS_MS[unit as keyof typeof UNITS_MS]
}
