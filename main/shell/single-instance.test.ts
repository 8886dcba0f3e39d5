import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdirSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'

const program = `
  const copies = await import(${JSON.stringify(join(import.meta.dirname, 'single-instance.ts'))})
  const isFirst = await copies.requestSingleInstanceLock(() => console.log('show'))
  if (!isFirst) await copies.showRunningCopy()
  console.log(isFirst ? 'first' : 'second')`

/** Each line that a copy of the application prints is what happened to it. */
function createHome() {
  const home = mkdtempSync(join(tmpdir(), 'pexaro-'))
  const copies: ChildProcess[] = []
  onTestFinished(async () => {
    for (const copy of copies) await end(copy)
    rmSync(home, { recursive: true })
  })
  function start() {
    const copy = spawn(process.execPath, ['--input-type=module', '--eval', program], {
      env: { ...process.env, HOME: home },
      stdio: ['ignore', 'pipe', 'inherit'],
    })
    copies.push(copy)
    const lines = copy.stdout.setEncoding('utf8').iterator({ destroyOnReturn: false })
    return { copy, says: async () => String((await lines.next()).value).trim() }
  }
  return { home, start }
}

async function end(copy: ChildProcess): Promise<void> {
  if (copy.exitCode !== null || copy.signalCode !== null) return
  copy.kill('SIGKILL')
  await once(copy, 'exit')
}

test('of copies that start together one runs, and after its crash the next', async () => {
  const { start } = createHome()
  for (const _round of [1, 2]) {
    const copies = Array.from({ length: 3 }, start)
    const answers = await Promise.all(copies.map(copy => copy.says()))
    expect(answers.toSorted()).toEqual(['first', 'second', 'second'])
    for (const { copy } of copies) await end(copy)
  }
})

test('a second start calls the window of the first', async () => {
  const { start } = createHome()
  const first = start()
  expect(await first.says()).toBe('first')
  expect(await start().says()).toBe('second')
  expect(await first.says()).toBe('show')
})

test('a copy that cannot say where it is found runs all the same', async () => {
  const { home, start } = createHome()
  mkdirSync(join(home, '.pexaro', 'running.json'), { recursive: true })
  expect(await start().says()).toBe('first')
})

test('a copy without a terminal outlives the connection that it was started from', async () => {
  const { start } = createHome()
  const first = start()
  expect(await first.says()).toBe('first')
  first.copy.kill('SIGHUP')
  expect(await start().says()).toBe('second')
  expect(await first.says()).toBe('show')
})
