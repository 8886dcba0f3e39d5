import { existsSync, readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import * as v from 'valibot'
import { applicationFolderPath, makeFolder, writeJson } from '../../storage/index.ts'
import { connectedSince } from './connection.ts'

/** What was written in a longer pause is left to the owner, as after every other start. */
const LONGEST_RESTART_MS = 10 * 60_000

/** The accounts that a restart cuts off, each with its `firstOpened`. */
const interruption = v.object({ at: v.number(), accounts: v.record(v.string(), v.number()) })

const filePath = () => join(applicationFolderPath(), 'restart.json')

/** Has the next start connect the accounts that are connected now, and answer what customers write meanwhile. */
export function connectAgainAfterRestart(): void {
  // The last restart may have been a moment ago.
  const accounts = { ...Object.fromEntries(takeInterrupted()), ...connectedSince() }
  makeFolder(applicationFolderPath())
  writeJson(filePath(), { at: Date.now(), accounts } satisfies v.InferInput<typeof interruption>)
}

/** Gives those accounts once, to the start that follows. */
export function takeInterrupted(): Map<string, number> {
  if (!existsSync(filePath())) return new Map()
  const text = readFileSync(filePath(), 'utf8')
  rmSync(filePath())
  const { output, success } = v.safeParse(v.pipe(v.string(), v.parseJson(), interruption), text)
  return new Map(success && Date.now() - output.at < LONGEST_RESTART_MS ? Object.entries(output.accounts) : [])
}
