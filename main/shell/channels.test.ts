import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeAll, expect, test, vi } from 'vitest'
import { until } from '../../simulator/testing.ts'
import { openWindow, type WindowClient } from '../../simulator/window.ts'
import {
  closeShell,
  onCall,
  onMessage,
  onPageOpened,
  type Page,
  requestSingleInstanceLock,
  windowAddress,
} from './index.ts'

let window: WindowClient

beforeAll(async () => {
  const home = mkdtempSync(join(tmpdir(), 'pexaro-'))
  vi.stubEnv('HOME', home)
  vi.spyOn(console, 'error').mockReturnValue()
  await requestSingleInstanceLock(() => {})
  window = await openWindow(windowAddress())
  return async () => {
    await closeShell()
    rmSync(home, { recursive: true })
  }
})

test('a handler that fails fails its own call and nothing else', async () => {
  onCall('get-logs', () => Promise.reject(new Error('O disco está cheio')))
  onCall('get-files-folder', (_page, instanceId) => `/arquivos/${instanceId}`)
  onMessage('start_whats', () => {
    throw new Error('Sem rede')
  })
  window.send('start_whats', 'loja')
  await expect(window.call('get-logs')).rejects.toThrow('O disco está cheio')
  expect(await window.call('get-files-folder', 'loja')).toBe('/arquivos/loja')
})

test('what has another form than agreed reaches no handler', async () => {
  const select = vi.fn()
  onMessage('set_instance_id', select)
  onCall('disconnected_all', () => true)
  const send = window.send as (channel: string, ...payload: unknown[]) => void
  const call = window.call as (channel: string, ...payload: unknown[]) => Promise<unknown>
  send('set_instance_id', { $ne: 'key-1234' })
  send('set_instance_id')
  send('constructor', 'loja')
  await expect(call('set_instance_id', { $ne: 'key-1234' })).rejects.toThrow(/^(?!.*key-1234)/)
  await expect(call('constructor')).rejects.toThrow()
  expect(await window.call('disconnected_all')).toBe(true)
  expect(select).not.toHaveBeenCalled()
})

test('a channel has one handler', () => {
  onMessage('logout', () => {})
  expect(() => onMessage('logout', () => {})).toThrow('logout')
})

test('a page that has gone can still be spoken to', async () => {
  const pages: Page[] = []
  onPageOpened(page => pages.push(page))
  const other = await openWindow(windowAddress())
  const page = await until(() => pages[0])
  expect(page.isDestroyed()).toBe(false)
  other.close()
  await until(() => page.isDestroyed())
  page.send('save_settings_reply', { success: true })
})
