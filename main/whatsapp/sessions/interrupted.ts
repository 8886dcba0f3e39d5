import { existsSync, readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import * as v from 'valibot'
import { onQuit } from '../../shell/index.ts'
import { applicationFolderPath, makeFolder, writeJson } from '../../storage/index.ts'
import { connectedSince } from './connection.ts'

/** What was written in a longer pause is left to the owner, as after every other start. */
const LONGEST_RESTART_MS = 10 * 60_000

/** The accounts that a restart cuts off, each with its `firstOpened`. */
const interruption = v.object({ at: v.number(), accounts: v.record(v.string(), v.number()) })

const filePath = () => join(applicationFolderPath(), 'restart.json')

let isRestarting = false

/** Has the next start connect the accounts that are connected now, and answer what customers write meanwhile. */
export function connectAgainAfterRestart(): void {
  // The last restart may have been a moment ago.
  const accounts = { ...Object.fromEntries(interrupted()), ...connectedSince() }
  makeFolder(applicationFolderPath())
  writeJson(filePath(), { at: Date.now(), accounts } satisfies v.InferInput<typeof interruption>)
  isRestarting = true
}

/** Gives those accounts to the start that follows, and again to the next one when a new version crashes. */
export function takeInterrupted(): Map<string, number> {
  onQuit(() => isRestarting || rmSync(filePath(), { force: true }))
  return interrupted()
}

function interrupted(): Map<string, number> {
  if (!existsSync(filePath())) return new Map()
  const text = readFileSync(filePath(), 'utf8')
  const { output, success } = v.safeParse(v.pipe(v.string(), v.parseJson(), interruption), text)
  return new Map(success && Date.now() - output.at < LONGEST_RESTART_MS ? Object.entries(output.accounts) : [])
}
