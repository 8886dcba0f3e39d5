/*
 * Opens a simulated world with the application in it, serves it over HTTP and prints the addresses
 * for people and programs. The server receives the promise of the world, so it is started while
 * the world is still opening, and both are awaited before anything is printed. A folder given with
 * --home outlives the run, while without one a temporary folder is used and removed at exit.
 */
import { mkdirSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { parseArgs } from 'node:util'
import { equip } from './demo/equipment.ts'
import { serve } from './demo/server.ts'
import { createWorld, type World } from './index.ts'

const usage = 'npm run demo -- [--headless] [--port N] [--home DIR]'

async function start(): Promise<void> {
  const { headless, port, home } = readOptions()
  const opening = openWorld(home ? keptHome(home) : passingHome(), headless ? 'none' : process.env.PEXARO_BROWSER)
  const phones = await serve(opening, Number(port))
  const { windowAddress } = await opening
  process.stdout.write(`
The application runs in a simulated world. Ctrl+C ends it.

  window   ${windowAddress}
  phones   ${phones}
  JSON     ${phones}api/state
`)
  await openPhones(phones)
}

async function openWorld(home: string, PEXARO_BROWSER = ''): Promise<World> {
  const { PEXARO_PAGE_URL = '' } = process.env
  const world = await createWorld({ home, paired: false, environment: { PEXARO_BROWSER, PEXARO_PAGE_URL } })
  // Nobody needs the world's own window here, and as long as a page is open the application draws every code anew.
  world.window.close()
  await equip(world, 'default')
  return world
}

const readOptions = () =>
  parseArgs({
    options: { headless: { type: 'boolean' }, port: { type: 'string', default: '4600' }, home: { type: 'string' } },
  }).values

/**
 * The path is made absolute, so it means the same folder even to code with another working
 * directory.
 */
function keptHome(folder: string): string {
  mkdirSync(folder, { recursive: true })
  return resolve(folder)
}

function passingHome(): string {
  const folder = mkdtempSync(join(tmpdir(), 'pexaro-demo-'))
  // Exit handlers cannot wait for promises, hence the synchronous removal; the retries help when a
  // file is still held for a moment.
  process.on('exit', () => rmSync(folder, { recursive: true, force: true, maxRetries: 5 }))
  return folder
}

/** Shows the phones in a window of their own, beside the application's. */
async function openPhones(address: string): Promise<void> {
  const { findBrowser, hasScreen, onQuit, openBrowserWindow, openExternal } = await import('../main/shell/index.ts')
  if (!hasScreen()) return
  const browser = findBrowser()
  if (!browser) return openExternal(address)
  const window = openBrowserWindow(browser, address, { profile: 'phones', switches: ['--window-position=480,80'] })
  onQuit(() => {
    window.close()
    return window.ended
  })
}

try {
  await start()
} catch (error) {
  // Unknown options end up here as well, since parseArgs throws on them, which is why the usage
  // follows the message. Exiting explicitly also ends whatever had already started.
  process.stderr.write(`${(error as Error).message}\n\nUse: ${usage}\n`)
  process.exit(1)
}
