import { onTestFinished, vi } from 'vitest'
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
