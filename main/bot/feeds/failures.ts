import { LatestMap } from '../../latest-map.ts'

/** What has failed, and why when it was last tried. */
const failures = new LatestMap<string, string>()

/** Logs what fails in every round only when that is new: after an outage of hours the log would hold nothing else. */
export function logFailure(what: string, error: unknown): void {
  const { message } = error as Error
  if (failures.get(what) === message) return
  failures.set(what, message)
  console.error(`❌ ${what}:`, error)
}

export const endFailure = (what: string): boolean => failures.delete(what)
