import { mkdirSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { parseArgs } from 'node:util'
import { serve } from './demo/server.ts'
import { createWorld } from './index.ts'

const usage = 'npm run demo -- [--headless] [--port N] [--home DIR]'
const key = 'key-of-the-demo'

async function start(): Promise<void> {
  const { headless, port, home } = readOptions()
  const starting = createWorld({
    home: home ? keptHome(home) : passingHome(),
    paired: false,
    settings: { OPENAI_KEY: key, GEMINI_KEY: key, GROK_API_KEY: key, ONDRIX_API_KEY: key },
    environment: { PEXARO_BROWSER: headless ? 'none' : (process.env.PEXARO_BROWSER ?? '') },
  })
  const phones = await serve(starting, Number(port))
  const world = await starting
  await world.saveSettings({ ONDRIX_URL: world.services.addresses.ondrix })
  process.stdout.write(`
The application runs in a simulated world. Ctrl+C ends it.

  window   ${world.windowAddress}
  phones   ${phones}
  JSON     ${phones}api/state
`)
  await openPhones(phones)
}

const readOptions = () =>
  parseArgs({
    options: { headless: { type: 'boolean' }, port: { type: 'string', default: '4600' }, home: { type: 'string' } },
  }).values

function keptHome(folder: string): string {
  mkdirSync(folder, { recursive: true })
  return resolve(folder)
}

function passingHome(): string {
  const folder = mkdtempSync(join(tmpdir(), 'pexaro-demo-'))
  process.on('exit', () => rmSync(folder, { recursive: true, force: true, maxRetries: 5 }))
  return folder
}

/** In a window of their own, beside the application's. */
async function openPhones(address: string): Promise<void> {
  const { findBrowser, hasScreen, onQuit, openBrowserWindow, openExternal } = await import('../main/shell/index.ts')
  if (!hasScreen()) return
  const browser = findBrowser()
  if (!browser) return openExternal(address)
  const window = openBrowserWindow(browser, address, 'phones', '--window-position=480,80')
  onQuit(() => {
    window.close()
    return window.ended
  })
}

try {
  await start()
} catch (error) {
  process.stderr.write(`${(error as Error).message}\n\nUse: ${usage}\n`)
  process.exit(1)
}
