import { mkdirSync, renameSync, rmdirSync } from 'node:fs'
import { readdir } from 'node:fs/promises'
import { sep } from 'node:path'
import { onTestFinished, vi } from 'vitest'
import { belongsToPairing } from '../main/whatsapp/client/index.ts'
import { HOUR_MS } from '../shared/units.ts'
import { createWorld as makeWorld, type World, type WorldOptions } from './index.ts'

/** A working day on which nothing special happens, whenever the tests run. */
const MONDAY_MORNING = '2027-01-04T10:00:00-03:00'

/** A world for one test: an application of its own, which ends with the test. */
export async function createWorld(options?: WorldOptions): Promise<World> {
  vi.resetModules()
  // Where there is no screen the application prints the window's address.
  const print = vi.spyOn(process.stdout, 'write').mockReturnValue(true)
  onTestFinished(() => print.mockRestore())
  const world = await makeWorld({ now: MONDAY_MORNING, ...options }, vi.resetModules)
  onTestFinished(world.ends)
  return world
}

const LONGEST_WAIT_MS = 1_000_000

/** Waits for what tells nobody that it happens. A test that waits in vain ends by its own limit. */
export const until = <T>(look: () => T) => vi.waitUntil(look, LONGEST_WAIT_MS)

/** Lets a world's time pass until something holds, and names what has not come within two hours. */
export async function passesUntil({ passes }: Pick<World, 'passes'>, hasCome: () => boolean | Promise<boolean>) {
  const end = Date.now() + 2 * HOUR_MS
  while (!(await hasCome())) {
    if (Date.now() > end) throw new Error(`Two hours have passed without this: ${hasCome}`)
    await passes('100ms')
  }
}

/** The files below a home folder, but for those of its pairings with phones: every message changes them. */
export async function filesIn(home: string): Promise<string[]> {
  const paths = await readdir(home, { recursive: true })
  return paths.filter(path => !path.split(sep).some(belongsToPairing)).sort()
}

/** The lines in which a secret stands, so that a failure shows no more than these. */
export const linesWith = (secret: RegExp, ...heard: unknown[]): string[] =>
  JSON.stringify(heard, null, 1)
    .split(/\n|\\n/)
    .filter(line => secret.test(line))

/** Keeps a file from everybody, as a virus scanner does; the function that comes back lets go of it. */
export function holds(path: string): () => void {
  renameSync(path, `${path}.held`)
  mkdirSync(path)
  return () => {
    rmdirSync(path)
    renameSync(`${path}.held`, path)
  }
}
