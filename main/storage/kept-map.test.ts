import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { existsSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import * as v from 'valibot'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { holds } from '../../simulator/testing.ts'
import { accountMaps, closeMaps, getAuthDir, getChatsFolder, openMaps } from './index.ts'

const PAUSE_MS = 1000
const prices = accountMaps('prices.json', v.number(), { pauseMs: PAUSE_MS })
const path = () => join(getChatsFolder('loja'), 'prices.json')
const stored = () => JSON.parse(readFileSync(path(), 'utf8'))

let home: string

beforeEach(() => {
  home = mkdtempSync(join(tmpdir(), 'pexaro-'))
  vi.stubEnv('HOME', home)
  vi.useFakeTimers()
  mkdirSync(getAuthDir('loja'))
  for (const level of ['warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue()
})

afterEach(() => {
  closeMaps('loja')
  vi.useRealTimers()
  vi.unstubAllEnvs()
  vi.restoreAllMocks()
  rmSync(home, { recursive: true })
})

test('a killed process leaves a whole file, with what it had noted until a moment before', async () => {
  vi.useRealTimers()
  const program = `
    import * as v from 'valibot'
    import { accountMaps } from ${JSON.stringify(join(import.meta.dirname, 'index.ts'))}
    const numbers = accountMaps('prices.json', v.number(), { pauseMs: 20 })('loja')
    for (let number = 0; ; number++) {
      numbers.set(String(number % 1000), number)
      if (number % 100 !== 0) continue
      await new Promise(resolve => setTimeout(resolve, 1))
      process.stdout.write(number + ' ')
    }`
  const writer = spawn(process.execPath, ['--input-type=module', '--eval', program], { cwd: import.meta.dirname })
  let said = ''
  writer.stdout.on('data', text => (said += text))
  while (!said.includes('20000 ')) await once(writer.stdout, 'data')
  writer.kill('SIGKILL')
  await once(writer, 'close')
  const numbers = [...prices('loja').values()]
  expect(numbers).toHaveLength(1000)
  expect(Math.max(...numbers)).toBeGreaterThan(15_000)
  expect(statSync(path()).mode & 0o777).toBe(0o600)
})

test('a change is written at once, and what follows it a moment later or when the account ends', () => {
  prices('loja').set('milho', 35)
  prices('loja').set('fubá', 20)
  expect(stored()).toEqual([['milho', 35]])
  vi.advanceTimersByTime(PAUSE_MS)
  expect(stored()).toHaveLength(2)
  prices('loja').delete('milho')
  closeMaps('loja')
  expect(stored()).toEqual([['fubá', 20]])
  prices('loja').clear()
  expect(stored()).toEqual([])
})

test('a file that something else holds is neither passed over nor replaced', () => {
  prices('loja').set('milho', 35)
  closeMaps('loja')
  const letsGo = holds(path())
  expect(() => openMaps('loja')).toThrow()
  expect(() => prices('loja')).toThrow()
  letsGo()
  openMaps('loja')
  expect([...prices('loja')]).toEqual([['milho', 35]])
})

test('what a disk refuses is tried again from time to time, and for no account that has gone', () => {
  mkdirSync(getChatsFolder('loja'))
  const cakes = prices('loja')
  mkdirSync(path())
  cakes.set('milho', 35)
  vi.advanceTimersByTime(25_000)
  expect(console.error).toHaveBeenCalledTimes(3)
  rmSync(path(), { recursive: true })
  vi.advanceTimersByTime(10_000)
  expect(stored()).toEqual([['milho', 35]])

  rmSync(getAuthDir('loja'), { recursive: true })
  cakes.set('fubá', 20)
  vi.advanceTimersByTime(60_000)
  expect(console.error).toHaveBeenCalledTimes(3)
  expect(existsSync(getAuthDir('loja'))).toBe(false)
})

test('half a file is kept aside, and an entry that makes no sense costs no other', () => {
  mkdirSync(getChatsFolder('loja'))
  const half = '[["milho",35],["fub'
  writeFileSync(path(), half)
  prices('loja').set('laranja', 30)
  const [copy] = readdirSync(getChatsFolder('loja')).filter(name => name.endsWith('.bak'))
  expect(readFileSync(join(getChatsFolder('loja'), copy!), 'utf8')).toBe(half)
  closeMaps('loja')
  writeFileSync(path(), '[["milho","caro"],["laranja",30]]')
  expect([...prices('loja')]).toEqual([['laranja', 30]])
})
