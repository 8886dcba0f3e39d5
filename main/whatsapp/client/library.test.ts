import { readdirSync, statSync } from 'node:fs'
import { dirname } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { getAllProtocolFunctions, getDelay, getMakeWASocket } from './facilities.ts'
import { type ProtocolLibrary, useProtocolLibrary } from './library.ts'

beforeEach(() => {
  for (const level of ['info', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {})
})
afterEach(() => vi.restoreAllMocks())

test('the installed library offers every facility and keeps its session keys off the console', async () => {
  const print = vi.mocked(console.info)
  const functions = await getAllProtocolFunctions()
  for (const [name, facility] of Object.entries(functions)) expect(facility, name).toBeDefined()
  expect(functions.DisconnectReason.loggedOut).toBe(401)

  print.mockClear()
  class SessionEntry {
    privKey = 'secret'
  }
  console.info('Closing session:', new SessionEntry())
  expect(print).not.toHaveBeenCalled()
  console.info('Tudo certo')
  expect(print).toHaveBeenCalledExactlyOnceWith('Tudo certo')
})

test('what is being sent lies where nobody else can read it', async () => {
  const { prepareWAMessageMedia } = await import('./installed-library.ts')
  const upload = vi.fn(async (path: string) => {
    expect(readdirSync(dirname(path))).toHaveLength(2)
    expect(statSync(dirname(path)).mode & 0o777).toBe(0o700)
    return { mediaUrl: '', directPath: '' }
  })
  await prepareWAMessageMedia({ audio: Buffer.from('Custa dez reais.'), ptt: true }, { upload })
  expect(upload).toHaveBeenCalledOnce()
})

test('a library that could not be loaded is loaded at the next request', async () => {
  const socketFactory = vi.fn()
  const library = { makeWASocket: socketFactory } as unknown as ProtocolLibrary
  const load = vi.fn(async () => library).mockRejectedValueOnce(new Error('not installed'))
  useProtocolLibrary(load)
  await expect(getDelay()).rejects.toThrow('not installed')
  expect(await getMakeWASocket()).toBe(socketFactory)
  expect(await getDelay()).toBeUndefined()
  expect(load).toHaveBeenCalledTimes(2)
})
