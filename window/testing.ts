import { chromium, type Page } from 'playwright-core'
import { inject, onTestFinished } from 'vitest'
import type { World, WorldOptions } from '../simulator/index.ts'
import { createWorld } from '../simulator/testing.ts'

/** For what hangs, like the tests' own. */
const PATIENCE_MS = 120_000

/** The application of a simulated world, with its window open in a real browser. */
export async function openWindow(options?: WorldOptions): Promise<{ world: World; page: Page }> {
  const browser = await chromium.connect(inject('browser'), { timeout: PATIENCE_MS })
  onTestFinished(() => browser.close())
  const world = await createWorld(options)
  const page = await browser.newPage({ viewport: { width: 1200, height: 900 }, reducedMotion: 'reduce' })
  page.setDefaultTimeout(PATIENCE_MS)
  await page.goto(world.windowAddress)
  return { world, page }
}
