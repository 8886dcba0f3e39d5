import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { appendFileSync, mkdirSync, mkdtempSync, readFileSync, renameSync, rmSync, statSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { closeJournals, getAuthDir, getChatsFolder, journal } from './index.ts'

let home: string
const path = () => join(getChatsFolder('loja'), 'prices')
const open = () => journal('prices', stored => (typeof stored === 'number' ? stored : undefined))

function sell(prices: ReturnType<typeof open>, cake: string, price?: number): void {
  if (price === undefined) prices.delete('loja', cake)
  else prices.set('loja', cake, price)
}

beforeEach(() => {
  home = mkdtempSync(join(tmpdir(), 'pexaro-'))
  vi.stubEnv('HOME', home)
  mkdirSync(getAuthDir('loja'))
  vi.spyOn(console, 'error').mockReturnValue()
})

afterEach(() => {
  closeJournals('loja')
  vi.unstubAllEnvs()
  vi.useRealTimers()
  vi.restoreAllMocks()
  rmSync(home, { recursive: true })
})

test('what a killed process had noted is there, up to its last word', async () => {
  const program = `
    const { journal } = await import('${import.meta.dirname}/index.ts')
    const numbers = journal('prices', stored => stored)
    for (let number = 0; ; number++) {
      numbers.set('loja', String(number % 100), number)
      if (number % 1000 === 0) {
        await new Promise(setImmediate)
        process.stdout.write(number + ' ')
      }
    }`
  const writer = spawn(process.execPath, ['--input-type=module', '--eval', program])
  let said = ''
  writer.stdout.on('data', text => (said += text))
  while (!said.includes('30000 ')) await once(writer.stdout, 'data')
  writer.kill('SIGKILL')
  await once(writer, 'close')
  const last = Number(said.trim().split(' ').at(-1))
  const numbers = [...open().entries('loja').values()].sort((one, other) => one - other)
  expect(numbers).toHaveLength(100)
  expect(numbers.at(-1)).toBeGreaterThanOrEqual(last)
  expect(numbers.at(-1)! - numbers[0]!).toBe(99)
  expect(statSync(path()).size).toBeLessThan(2_000_000)
  expect(statSync(path()).mode & 0o777).toBe(0o600)
})

test('half a line spoils no other, and what makes no sense is left out', async () => {
  const prices = open()
  sell(prices, 'milho', 35)
  sell(prices, 'fubá', 20)
  await new Promise(setImmediate)
  appendFileSync(path(), '\n["milho","caro"]\n["cenou')
  sell(prices, 'fubá')
  sell(prices, 'laranja', 30)
  closeJournals('loja')
  expect([...open().entries('loja')]).toEqual([['laranja', 30]])
})

test('a file that is held by somebody else costs nothing, and is never replaced by an emptier one', async () => {
  vi.useFakeTimers()
  sell(open(), 'milho', 35)
  closeJournals('loja')
  renameSync(path(), `${path()}.held`)
  mkdirSync(path())
  const prices = open()
  sell(prices, 'fubá', 20)
  vi.advanceTimersByTime(25_000)
  rmSync(path(), { recursive: true })
  renameSync(`${path()}.held`, path())
  vi.advanceTimersByTime(10_000)
  expect([...prices.entries('loja')]).toEqual([
    ['fubá', 20],
    ['milho', 35],
  ])
  expect(readFileSync(path(), 'utf8')).toBe('\n["fubá",20]\n["milho",35]')
  expect(console.error).toHaveBeenCalledOnce()
})

test('what a disk has refused is written when the account ends, before it is tried again', async () => {
  mkdirSync(path(), { recursive: true })
  sell(open(), 'milho', 35)
  await new Promise(setImmediate)
  rmSync(path(), { recursive: true })
  closeJournals('loja')
  expect([...open().entries('loja')]).toEqual([['milho', 35]])
})

test.skipIf(process.platform === 'win32')('half a change that filled the disk counts as refused', async () => {
  const program = `
    const { journal } = await import('${import.meta.dirname}/index.ts')
    journal('prices', stored => stored).set('loja', 'milho', '5'.repeat(10_000))
    setTimeout(process.exit, 100)`
  const limited = 'trap "" XFSZ; ulimit -f 8; exec "$0" "$@"'
  const writer = spawn('sh', ['-c', limited, process.execPath, '--input-type=module', '--eval', program])
  let said = ''
  writer.stderr.on('data', text => (said += text))
  await once(writer, 'close')
  expect(said).toContain('prices não foi alcançado: EFBIG')
})
