import { chromium, type Page } from 'playwright-core'
import { onTestFinished } from 'vitest'
import { findBrowser } from '../main/shell/index.ts'
import type { World, WorldOptions } from '../simulator/index.ts'
import { createWorld } from '../simulator/testing.ts'

/** The application of a simulated world, with its window open in a real browser. */
export async function openWindow(options?: WorldOptions): Promise<{ world: World; page: Page }> {
  const browser = await chromium.launch({ executablePath: findBrowser() })
  onTestFinished(() => browser.close())
  const world = await createWorld(options)
  const page = await browser.newPage({ viewport: { width: 1200, height: 900 } })
  await page.goto(world.windowAddress)
  return { world, page }
}
