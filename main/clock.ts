import { MINUTE_MS } from '../shared/units.ts'

// Somebody may set this computer's clock while the application runs, by days where its battery is empty. Nobody sets the
// one that counts how long the process has run, but on some systems it rests while the computer sleeps.

let start = Date.now() - performance.now()

/** The time in milliseconds since 1970, for whatever is compared with another moment. */
export const now = (): number => Math.round(start + performance.now())

/** Takes the time that somebody knows better, and seconds for the way that it has come. */
export function learnTime(milliseconds: number): void {
  if (Math.abs(milliseconds - now()) > MINUTE_MS) start = milliseconds - performance.now()
}

/** The same moment by this computer's clock, by which its owner plans. */
export const byThisComputer = (moment: number): number => moment + Date.now() - now()
