import { spawn, spawnSync } from 'node:child_process'
import { once } from 'node:events'
import { cpSync, mkdirSync, mkdtempSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'

const runs = 'process.send("started")'
const throws = 'throw new Error("broken")'
const throwsOnce = `
  import { existsSync, mkdirSync } from 'node:fs'
  if (!existsSync('tried')) throw mkdirSync('tried')
  ${runs}`
const crashesAtEnd = `${runs}; process.send({ status: 0 }, () => process.abort())`
const ends = (status: number) => `process.send("started", () => process.exit(${status}))`
/** As an update does it. */
const installs = (version: string) => `
  import { renameSync } from 'node:fs'
  renameSync('versions/${version}.new', 'versions/${version}')
  ${ends(75)}`

/** A package of version 2.4.7 whose programs say which version they are, and what else is installed. */
function install(programs: Record<string, string | undefined>) {
  const home = mkdtempSync(join(tmpdir(), 'pexaro-'))
  onTestFinished(() => rmSync(home, { recursive: true }))
  const data = join(home, '.pexaro')
  const delivered = join(home, 'Pexaro')
  for (const [name, program] of Object.entries({ '2.4.7': runs, ...programs })) {
    const folder = name === '2.4.7' ? delivered : join(data, 'versions', name)
    const version = name.replace('.new', '')
    mkdirSync(join(folder, 'app', 'main'), { recursive: true })
    mkdirSync(join(folder, 'runtime'))
    const runtime = join(folder, 'runtime', 'node')
    symlinkSync(program ? process.execPath : runtime, runtime)
    writeFileSync(join(folder, 'app', 'package.json'), JSON.stringify({ version, type: 'module' }))
    if (program) writeFileSync(join(folder, 'app', 'main', 'main.ts'), `console.log('${version}');${program}`)
  }
  mkdirSync(data, { recursive: true })
  cpSync(join(import.meta.dirname, 'files', 'start.js'), join(delivered, 'app', 'start.js'))
  return { data, starter: join(delivered, 'app', 'start.js'), options: { cwd: data, env: { HOME: home } } }
}

test.runIf(process.platform !== 'win32').each([
  ['runs the newest version', { '2.9.0': runs, '2.10.0': runs }, ['2.10.0'], 0],
  ['runs what was delivered when that is newer', { '2.4.6': runs }, ['2.4.7'], 0],
  ['passes over what is not whole or has failed', { '2.5.0.new': runs, '2.6.0.failed': runs }, ['2.4.7'], 0],
  ['tries a version that throws twice', { '2.5.0': runs, '2.6.0': throws }, ['2.6.0', '2.6.0', '2.5.0'], 0],
  ['takes back a version that crashes', { '2.5.0': 'process.abort()' }, ['2.5.0', '2.5.0', '2.4.7'], 0],
  ['takes back a version that crashes soon after', { '2.5.0': ends(3) }, ['2.5.0', '2.5.0', '2.4.7'], 0],
  ['keeps a version that crashes only as it ends', { '2.5.0': crashesAtEnd }, ['2.5.0'], 0],
  ['keeps a version that had bad luck', { '2.5.0': throwsOnce }, ['2.5.0', '2.5.0'], 0],
  ['takes back a version that the system refuses to run', { '2.5.0': undefined }, ['2.4.7'], 0],
  ['ends when no version starts', { '2.4.7': throws, '2.5.0': throws }, ['2.5.0', '2.5.0', '2.4.7'], 1],
  ['restarts as a new version', { '2.4.7': installs('2.5.0'), '2.5.0.new': runs }, ['2.4.7', '2.5.0'], 0],
])('the starter %s', (_what, programs, expected, expectedStatus) => {
  const { starter, options } = install(programs)
  const { stdout, status } = spawnSync(process.execPath, [starter], { ...options, encoding: 'utf8' })
  expect([stdout.trim().split('\n'), status]).toEqual([expected, expectedStatus])
})

test.runIf(process.platform !== 'win32').each([
  ['never comes up', throws, ['/failed']],
  ['has said itself what is wrong', `${runs}; process.send({ status: 1 }, () => process.exit(1))`, []],
  ['ends because another copy runs', ends(0), []],
])('who clicks on Windows hears why no window comes when the application %s', (_what, program, expected) => {
  const { starter, options } = install({ '2.4.7': program })
  const delivered = join(starter, '..', '..')
  symlinkSync('node', join(delivered, 'runtime', 'node.exe'))
  writeFileSync(join(delivered, 'Pexaro.exe'), '#!/bin/sh\necho "$1"', { mode: 0o700 })
  const onWindows = 'data:text/javascript,Object.defineProperty(process, "platform", { value: "win32" })'
  const { stdout } = spawnSync(process.execPath, ['--import', onWindows, starter], { ...options, encoding: 'utf8' })
  expect(stdout.trim().split('\n')).toEqual(['2.4.7', ...expected])
})

/** Runs the starter in a world in which time passes so many times faster. */
function runFast({ starter, options }: ReturnType<typeof install>, times: number) {
  const faster = `const wait = setTimeout; globalThis.setTimeout = (task, time) => wait(task, time / ${times})`
  const args = ['--import', `data:text/javascript,${faster}`, starter]
  const { stdout, status } = spawnSync(process.execPath, args, { ...options, encoding: 'utf8' })
  return { lines: stdout.trim().split('\n'), status }
}

test.runIf(process.platform !== 'win32')('the starter takes back a version that hangs', () => {
  const { lines, status } = runFast(install({ '2.5.0': 'setInterval(() => {}, 1000)' }), 100)
  expect([lines.at(-1), status]).toEqual(['2.4.7', 0])
})

test.runIf(process.platform !== 'win32')('the starter starts anew what has crashed, in the end with a pause', () => {
  const crashes = `
    import { appendFileSync, readFileSync } from 'node:fs'
    appendFileSync('starts', Date.now() + ' ' + process.env.PEXARO_CRASHED + '\\n')
    const starts = readFileSync('starts', 'utf8').split('\\n').length - 1
    process.send('started', () => starts < 4 ? process.kill(process.pid, 'SIGKILL') : process.exit())`
  const shop = install({ '2.4.7': crashes })
  const { lines, status } = runFast(shop, 100)
  expect([lines.length, status]).toEqual([4, 0])
  const starts = readFileSync(join(shop.data, 'starts'), 'utf8').trim().split('\n')
  const [first, second, third, fourth] = starts.map(line => line.split(' ').map(Number) as [at: number, crash: number])
  expect(first![1]).toBe(0)
  expect(second![1]).toBeGreaterThanOrEqual(first![0])
  expect(third![0] - third![1]).toBeLessThan(3000)
  expect(fourth![0] - fourth![1]).toBeGreaterThanOrEqual(3000)
})

test.runIf(process.platform !== 'win32')('the starter hands on settings and signals', async () => {
  const names = ['PEXARO_SITE_URL', 'PEXARO_SERVICE_URL', 'PEXARO_BROWSER'].map(name => `process.env.${name}`)
  const shows = `console.log(${names}); setInterval(() => {}, 1000)`
  const { data, starter, options } = install({ '2.4.7': `${runs}; ${shows}` })
  // As Windows writes it.
  const settings = '\ufeffPEXARO_SITE_URL=https://loja.example\r\nPEXARO_SERVICE_URL=\r\nPEXARO_BROWSER=chromium'
  writeFileSync(join(data, '.env'), settings, 'utf16le')
  const env = { ...options.env, PEXARO_BROWSER: 'none' }
  const running = spawn(process.execPath, [starter], { ...options, env })
  const lines: string[] = []
  for await (const text of running.stdout.setEncoding('utf8')) {
    lines.push(text)
    if (text.includes('loja')) running.kill()
  }
  expect(lines.join('')).toBe('2.4.7\nhttps://loja.example undefined none\n')
  if (running.exitCode === null) await once(running, 'exit')
  expect(running.exitCode).toBe(0)
})
