import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { InstanceSettings } from '../../../shared/settings.ts'
import { settings } from '../../state.ts'
import { autoConnectInstances } from './auto-connect.ts'
import { connectLater } from './connection.ts'

const loadSettings = vi.hoisted(() => vi.fn())
vi.mock('../../settings/index.ts', () => ({ loadSettings }))
vi.mock('./connection.ts', () => ({ connectLater: vi.fn() }))

let home: string

beforeEach(() => {
  for (const level of ['log', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {})
  home = mkdtempSync(join(tmpdir(), 'auto-connect-'))
  vi.stubEnv('HOME', home)
  vi.mocked(connectLater).mockClear()
})
afterEach(() => rmSync(home, { recursive: true }))

const wanted = (instanceId: string, AUTO_CONNECT_WHATSAPP: boolean) =>
  settings.set(instanceId, { AUTO_CONNECT_WHATSAPP } as InstanceSettings)

function instance(folder: string, file: string) {
  mkdirSync(join(home, folder))
  writeFileSync(join(home, folder, file), '{}')
}

const planned = () => vi.mocked(connectLater).mock.calls.map(([instanceId, milliseconds]) => [instanceId, milliseconds])

test('every paired instance whose settings can be loaded is connected, "default" first', () => {
  wanted('default', true)
  instance('pexa-gpt-auth-loja', 'creds.json')
  instance('pexa-gpt-auth', 'creds.json')
  instance('pexa-gpt-auth-nova', 'settings.json')
  instance('pexa-gpt-auth-quebrada', 'creds.json')
  writeFileSync(join(home, 'pexa-gpt-auth-arquivo'), 'no folder')
  loadSettings.mockImplementation(instanceId => {
    if (instanceId === 'quebrada') throw new Error('read-only')
  })

  autoConnectInstances()
  expect(planned().sort()).toEqual([
    ['default', 1000],
    ['loja', 3000],
  ])
})

test('only the switch of "default" counts', () => {
  wanted('default', false)
  wanted('loja', true)
  instance('pexa-gpt-auth-loja', 'creds.json')
  autoConnectInstances()
  expect(planned()).toEqual([])
})
