import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { copyFileSync, existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { delimiter, join } from 'node:path'
import { text } from 'node:stream/consumers'
import { expect, onTestFinished, test } from 'vitest'
import { until } from '../simulator/testing.ts'

/** Installs slowly, and fails beside another one as npm does. */
const npm = `#!/bin/sh
mkdir -p node_modules/.bin
[ -e node_modules/busy ] && kill -0 "$(cat node_modules/busy)" && exit 1
echo $$ > node_modules/busy
sleep 1
touch node_modules/.bin/node
echo installed >> installations
cp package-lock.json node_modules/.package-lock.json
`

/** A fresh clone with nothing in it but what installs the packages. */
function createClone() {
  const clone = mkdtempSync(join(tmpdir(), 'pexaro-'))
  onTestFinished(() => rmSync(clone, { recursive: true, maxRetries: 5 }))
  for (const folder of ['programs', 'scripts']) mkdirSync(join(clone, folder))
  copyFileSync(join(import.meta.dirname, 'prepare.js'), join(clone, 'scripts', 'prepare.js'))
  writeFileSync(join(clone, 'package.json'), '{"type": "module"}')
  writeFileSync(join(clone, 'package-lock.json'), '{"packages": {}}')
  writeFileSync(join(clone, 'programs', 'npm'), npm, { mode: 0o700 })
  /** With the Node.js that the computer already has, in some versions of which `rmSync` deletes nothing on Windows. */
  const start = (version = process.versions.node) => {
    const has = `Object.defineProperty(process, 'versions', { value: { ...process.versions, node: '${version}' } })`
    const keeps = 'require("node:fs").rmSync = () => {}; require("node:module").syncBuiltinESMExports()'
    const prepares = 'import("./scripts/prepare.js").then(prepare => prepare.installPackages())'
    return spawn(process.execPath, ['--eval', `${has}; ${keeps}; ${prepares}`], {
      cwd: clone,
      env: { ...process.env, PATH: `${join(clone, 'programs')}${delimiter}${process.env.PATH}` },
      stdio: ['ignore', 'ignore', 'pipe'],
    })
  }
  /** The claim names the installation a moment after that has begun. */
  const isInstalling = () =>
    existsSync(join(clone, 'node_modules', 'busy')) &&
    readFileSync(join(clone, 'dist', 'preparing'), 'utf8').includes(' ')
  const record = join(clone, 'installations')
  const installations = () => (existsSync(record) ? readFileSync(record, 'utf8').split('\n').length - 1 : 0)
  return { clone, start, isInstalling, installations }
}

const statusOf = async (start: ChildProcess) => (await once(start, 'exit'))[0]

test.skipIf(process.platform === 'win32')('of starts that come together one installs the packages', async () => {
  const { start, installations } = createClone()
  expect(await Promise.all([start(), start(), start()].map(statusOf))).toEqual([0, 0, 0])
  expect(installations()).toBe(1)
})

test.skipIf(process.platform === 'win32').each(['SIGINT', 'SIGKILL'] as const)(
  'a start waits for what one that was ended by %s has left running',
  async signal => {
    const { start, isInstalling, installations } = createClone()
    const first = start()
    await until(isInstalling)
    first.kill(signal)
    expect(await statusOf(start())).toBe(0)
    expect(installations()).toBe(1)
  },
)

test.skipIf(process.platform === 'win32')(
  'what npm left out with an older Node.js is installed with a newer one',
  async () => {
    const { clone, start, installations } = createClone()
    const [here, elsewhere] = [process.platform, 'aix'].map(os => ({
      version: '1.0.0',
      optional: true,
      os: [os],
      cpu: [process.arch],
    }))
    writeFileSync(join(clone, 'package-lock.json'), JSON.stringify({ packages: { here, elsewhere } }))
    mkdirSync(join(clone, 'node_modules', '.bin'), { recursive: true })
    writeFileSync(join(clone, 'node_modules', '.bin', 'node'), '')
    writeFileSync(join(clone, 'node_modules', '.package-lock.json'), '{"packages": {}}')

    const early = start('22.11.0')
    const refusal = expect.stringMatching(/^Pexaro cannot be installed with Node\.js 22\.11\.0: .+\n$/)
    expect(await Promise.all([text(early.stderr), statusOf(early)])).toEqual([refusal, 1])
    expect(installations()).toBe(0)
    expect([await statusOf(start('22.12.0')), await statusOf(start('20.0.0'))]).toEqual([0, 0])
    expect(installations()).toBe(1)
  },
)
