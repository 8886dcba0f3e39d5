import { MINUTE_MS } from '../shared/units.ts'

// This clock counts how long the process has run, since somebody may set the computer's own by days. On some systems it
// rests while the computer sleeps, so WhatsApp's time corrects it.

let start = Date.now() - performance.now()

/** The time in milliseconds since 1970, for whatever is compared with another moment. */
export const now = (): number => Math.round(start + performance.now())

/** Takes over WhatsApp's time. A difference of seconds is the way that it has come. */
export function learnTime(milliseconds: number): void {
  if (Math.abs(milliseconds - now()) > MINUTE_MS) start = milliseconds - performance.now()
}

/** The same moment by this computer's clock, by which its owner plans. */
export const byThisComputer = (moment: number): number => moment + Date.now() - now()
