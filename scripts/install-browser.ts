// The tests look at the window in a real browser: installs one where that needs no questions.
import { spawnSync } from 'node:child_process'
import { findBrowser } from '../main/shell/index.ts'

const commands = [
  ['apt-get', 'update', '-qq'],
  ['apt-get', 'install', '-y', '-qq', 'chromium'],
]

function install(): boolean {
  if (process.getuid?.() !== 0) return false
  console.log('Installing Chromium for the tests (once)…')
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
  return commands.every(([program, ...args]) => spawnSync(program!, args, { env, stdio: 'inherit' }).status === 0)
}

if (!findBrowser() && !(install() && findBrowser())) {
  console.error(
    'The tests need a browser of the Chromium family: install Chromium, Chrome, Edge or Brave, or name one in PEXARO_BROWSER.',
  )
  process.exit(1)
}
