import { onTestFinished, vi } from 'vitest'
import { createWorld as makeWorld, type World, type WorldOptions } from './index.ts'

/** A world for one test: an application of its own, which ends with the test. */
export async function createWorld(options?: WorldOptions): Promise<World> {
  vi.resetModules()
  const world = await makeWorld(options, vi.resetModules)
  onTestFinished(world.ends)
  return world
}
