/*
 * Exercises `listFile` on a real folder, made anew for each test and removed after it. What `read`
 * gives is set against what the file itself holds, since the two differ while a `soon` change
 * waits for the disk. Obstacles are made with plain folders put where a file should go.
 */
import { existsSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { closeMaps, listFile } from './index.ts'

interface Customer {
  name: string
}
/**
 * `?.` lets `null` be refused as an item instead of raising.
 */
const isCustomer = (item: unknown): item is Customer => typeof (item as Customer | null)?.name === 'string'

let folder: string
/**
 * Worked out at each call, because `folder` gets its value only in `beforeEach`.
 */
const path = () => join(folder, 'shop', 'customers.json')
const customers = () => listFile(path, item => (isCustomer(item) ? item : undefined))
const onDisk = () => JSON.parse(readFileSync(path(), 'utf8')) as unknown

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'pexaro-'))
  mkdirSync(join(folder, 'shop'))
  for (const level of ['warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {})
})

afterEach(() => {
  vi.restoreAllMocks()
  rmSync(folder, { recursive: true })
})

test('an item stays the same object until somebody touches it, and edits by hand are seen', () => {
  const file = customers()
  expect(file.read('shop')).toEqual([])
  const [ana, rui] = [{ name: 'Ana' }, { name: 'Rui' }]
  expect(file.write('shop', [ana])).toBe(true)
  file.write('shop', [...file.read('shop'), rui])
  // `toBe` asks for the same object: a write notes the file's new version, so the next read does
  // not parse it into equal copies.
  expect(file.read('shop')[0]).toBe(ana)
  expect(onDisk()).toEqual([ana, rui])
  writeFileSync(path(), '[{ "name": "Eva" }]')
  expect(file.read('shop')).toEqual([{ name: 'Eva' }])
  // Without a file the version is undefined, which differs from the one remembered, so the list is
  // read anew as empty.
  rmSync(path())
  expect(file.read('shop')).toEqual([])
})

test('what the disk refuses has not happened, unless it had before: that reaches it later', () => {
  const file = customers()
  const [ana, rui, eva] = ['Ana', 'Rui', 'Eva'].map(name => ({ name })) as [Customer, Customer, Customer]
  file.write('shop', [ana])
  // Nothing new can be written beside it.
  const draft = join(folder, 'shop', '.draft')
  mkdirSync(draft)
  expect(file.write('shop', [rui])).toBe(false)
  expect(file.read('shop')).toEqual([ana])
  file.write('shop', [eva], { soon: true })
  // A refused write goes back to the list just before it, which is Eva's, although the disk still
  // holds Ana's.
  expect(file.write('shop', [eva, rui])).toBe(false)
  expect(file.read('shop')).toEqual([eva])
  expect(onDisk()).toEqual([ana])
  rmSync(draft, { recursive: true })
  closeMaps('shop')
  expect(onDisk()).toEqual([eva])
})

test('a list that changes with every message is written once a second at most', () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const file = customers()
  for (const name of ['Ana', 'Rui', 'Eva']) file.write('shop', [...file.read('shop'), { name }], { soon: true })
  // The first change is written at once; the other two wait and go out together.
  expect(onDisk()).toHaveLength(1)
  vi.advanceTimersByTime(1000)
  expect(onDisk()).toHaveLength(3)
})

test.each([
  ['no JSON', '[{ "name": "An', []],
  ['no list', '{ "name": "Ana" }', []],
  ['something else among its items', '[{ "name": "Ana" }, null, 5]', [{ name: 'Ana' }]],
])('a file that holds %s is copied aside before it is replaced', (_, content, items) => {
  writeFileSync(path(), content)
  const file = customers()
  expect(file.read('shop')).toEqual(items)
  // The copy was already made by `read`, which lost something of the content.
  file.write('shop', [{ name: 'Rui' }])
  const copy = readdirSync(join(folder, 'shop')).find(name => name.endsWith('.bak'))
  expect(readFileSync(join(folder, 'shop', copy!), 'utf8')).toBe(content)
})

test('nobody replaces what cannot be reached', () => {
  // A folder in the file's place has a version but cannot be read; `write` reads first, so it
  // raises before replacing anything.
  mkdirSync(path())
  const file = customers()
  expect(() => file.read('shop')).toThrow()
  expect(() => file.write('shop', [{ name: 'Ana' }])).toThrow()
  expect(existsSync(path())).toBe(true)
})
