import * as v from 'valibot'
import { MINUTE_MS } from '../../../shared/units.ts'
import { flowMembership, flowMembershipNow, restoreFlowMembership } from '../../bot/chat/index.ts'
import { onQuit } from '../../shell/index.ts'
import { keptFile } from '../../storage/index.ts'
import { connectedSince, endAllSessions } from './connection.ts'

/** What was written in a longer pause is left to the owner, as after every other start. */
const LONGEST_RESTART_MS = 10 * MINUTE_MS

/** What a restart cuts off. */
const interruption = v.object({
  at: v.number(),
  /** Each with its `firstOpened`. */
  accounts: v.record(v.string(), v.number()),
  chats: flowMembership,
})
const file = keptFile('restart.json', interruption)

let isRestarting = false

/**
 * Has the next start connect the accounts that are connected now, answer what customers write meanwhile, and leave to
 * flows whom they have now.
 */
export function connectAgainAfterRestart(): void {
  // The last restart may have been a moment ago.
  const accounts = { ...interrupted()?.accounts, ...connectedSince() }
  file.write({ at: Date.now(), accounts, chats: flowMembershipNow() })
  isRestarting = true
  // Before the window closes, which takes a moment: what customers write from now on waits for the new version.
  onQuit(endAllSessions)
}

/** Gives those accounts to the start that follows, and again to the next one when a new version crashes. */
export function takeInterrupted(): Map<string, number> {
  onQuit(() => isRestarting || file.remove())
  const { accounts = {}, chats } = interrupted() ?? {}
  if (chats) restoreFlowMembership(chats)
  return new Map(Object.entries(accounts))
}

function interrupted(): v.InferOutput<typeof interruption> | undefined {
  const latest = file.read()
  return latest && Date.now() - latest.at < LONGEST_RESTART_MS ? latest : undefined
}
