import { chromium } from 'playwright-core'
import type { TestProject } from 'vitest/node'
import { findBrowser } from '../main/shell/index.ts'

declare module 'vitest' {
  export interface ProvidedContext {
    /** The address at which the tests of the window find their browser. */
    browser: string
  }
}

/** The address bar loads pages of its own, which would take longer than the application's. */
const args = ['--disable-features=WebUIOmniboxPopup,WebUIOmniboxAimPopup']

/** One browser serves all tests of the window: to start one takes longer than most of them. */
export default async function startBrowser(project: TestProject): Promise<() => Promise<void>> {
  const browser = await chromium.launchServer({ executablePath: findBrowser(), args, timeout: 0 })
  project.provide('browser', browser.wsEndpoint())
  return () => browser.close()
}
