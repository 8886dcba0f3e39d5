import * as v from 'valibot'
import { MINUTE_MS } from '../../../shared/units.ts'
import { LONGEST_PAUSE_MS } from '../../../shared/whatsapp.ts'
import { accountMaps } from '../../storage/index.ts'
import { inRounds } from '../../timing.ts'

/** What the next process has to know of an account's connection. */
const presence = v.object({
  /** Since when what the account gets is new, in milliseconds of WhatsApp's time. */
  since: v.number(),
  /** When the account was last connected, by this computer's clock. */
  at: v.number(),
  /** The owner has closed the application, or only he can connect the account again. */
  isOver: v.boolean(),
})
type Presence = v.InferOutput<typeof presence>

const presences = accountMaps<Presence>('presence.json', presence)
const KEY = 'latest'

let isRestarting = false

/** Has the next start connect the accounts that are connected now. */
export function connectAgainAfterRestart(): void {
  isRestarting = true
}

/** The accounts that this process has connected. */
const connected = new Set<string>()

/**
 * Tells the next process from minute to minute that an account is connected, until the function that comes back is
 * called.
 */
export function beginPresence(instanceId: string, since: number): () => void {
  const note = (isOver: boolean) => presences(instanceId).set(KEY, { since, at: Date.now(), isOver })
  connected.add(instanceId)
  note(false)
  const endRounds = inRounds(`Presença da instância ${instanceId}`, MINUTE_MS, () => note(false))
  return () => {
    endRounds()
    note(!isRestarting)
  }
}

/** How the account was connected a moment ago, in this process or in the one before. */
export function latestPresence(instanceId: string): Presence | undefined {
  const latest = presences(instanceId).get(KEY)
  return latest && Math.abs(Date.now() - latest.at) < LONGEST_PAUSE_MS ? latest : undefined
}

/** How the last process left the account, if that was a moment ago. */
export const presenceBefore = (instanceId: string): Presence | undefined =>
  connected.has(instanceId) ? undefined : latestPresence(instanceId)
