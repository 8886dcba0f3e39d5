import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { InstanceSettings } from '../../shared/settings.ts'
import { defaultSettings, saveSettings, settingsChannels } from '../settings/index.ts'
import { settings } from '../state.ts'
import { instanceChannels } from './index.ts'

type Handler = (page: unknown, ...payload: unknown[]) => unknown

const handlers = vi.hoisted(() => new Map<string, Handler>())
const register = vi.hoisted(() => (channel: string, handler: Handler) => void handlers.set(channel, handler))
vi.mock('../shell/index.ts', () => ({ onMessage: register, onCall: register }))

let home: string

beforeEach(() => {
  home = mkdtempSync(join(tmpdir(), 'pexaro-'))
  vi.stubEnv('HOME', home)
  for (const level of ['log', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {})
  settingsChannels()
  instanceChannels()
})

afterEach(() => {
  rmSync(home, { recursive: true })
  vi.unstubAllEnvs()
  settings.clear()
})

/** A page of the window: `asks` gives what it is sent in answer. */
function openPage() {
  const received: unknown[][] = []
  const page = { send: (...notice: unknown[]) => received.push(structuredClone(notice)), isDestroyed: () => false }
  return {
    asks: async (channel: string, ...payload: unknown[]) => {
      await handlers.get(channel)?.(page, ...structuredClone(payload))
      return received.splice(0)
    },
  }
}

const storedSettings = (): InstanceSettings =>
  JSON.parse(readFileSync(join(home, 'pexa-gpt-auth-loja', 'settings.json'), 'utf8'))

test('an instance comes into being when the window selects it', async () => {
  const page = openPage()
  expect(await page.asks('load_settings', 'loja')).toEqual([['load_settings_reply', null, 'loja']])
  expect(await page.asks('set_instance_id', 'loja')).toEqual([
    ['load_settings_reply', defaultSettings, 'loja'],
    ['get_instance_list_reply', ['loja']],
  ])
  expect(await page.asks('get_instance_list')).toEqual([['get_instance_list_reply', ['loja']]])
  expect(storedSettings()).toEqual(defaultSettings)
})

test('a name that leads elsewhere creates nothing', async () => {
  const page = openPage()
  for (const name of ['../loja', 'a\\b', '..']) expect(await page.asks('set_instance_id', name)).toEqual([])
  expect(await page.asks('save_settings', { newSettings: defaultSettings, instanceId: '../loja' })).toEqual([
    ['save_settings_reply', { success: false }],
  ])
  expect(readdirSync(home)).toEqual([])
  expect(settings.size).toBe(0)
})

test('an instance whose folder cannot be made is answered all the same', async () => {
  writeFileSync(join(home, 'pexa-gpt-auth-notas.txt'), '')
  const replies = await openPage().asks('set_instance_id', 'notas.txt')
  expect(replies.map(([channel]) => channel)).toEqual(['load_settings_reply', 'get_instance_list_reply'])
})

test('a save undoes nothing that happened since the window loaded, time after time', async () => {
  const page = openPage()
  await page.asks('set_instance_id', 'loja')
  const change = (changes: Partial<InstanceSettings>) => saveSettings('loja', { ...settings.get('loja')!, ...changes })
  const save = (changes: Partial<InstanceSettings>) =>
    page.asks('save_settings', { newSettings: { ...defaultSettings, ...changes }, instanceId: 'loja' })

  change({ BLACKLIST_DISPARO_INTELIGENTE: ['1'], GROK_PROMPT: 'aprendido' })
  expect(await save({ LANG: 'es' })).toEqual([['save_settings_reply', { success: true }]])
  await save({ LANG: 'en', BLACKLIST_DISPARO_INTELIGENTE: ['2'] })
  const BLACKLIST_DISPARO_INTELIGENTE = ['2', '1']
  const expected = { ...defaultSettings, LANG: 'en', GROK_PROMPT: 'aprendido', BLACKLIST_DISPARO_INTELIGENTE }
  expect(storedSettings()).toEqual(expected)
  expect(settings.get('loja')).toEqual(expected)

  await page.asks('load_settings', 'loja')
  await save({ LANG: 'en', GROK_PROMPT: 'aprendido', BLACKLIST_DISPARO_INTELIGENTE: ['2'] })
  expect(storedSettings().BLACKLIST_DISPARO_INTELIGENTE).toEqual(['2'])
})

test('a save that cannot be written says so, and still counts', async () => {
  const page = openPage()
  const newSettings = { ...defaultSettings, LANG: 'es' }
  expect(await page.asks('save_settings', { newSettings, instanceId: 'loja' })).toEqual([
    ['save_settings_reply', { success: false }],
  ])
  expect(await page.asks('load_settings', 'loja')).toEqual([['load_settings_reply', newSettings, 'loja']])
  expect(readdirSync(home)).toEqual([])
})

test('the files of an instance are listed, in a folder that is made for them', async () => {
  const page = openPage()
  expect(await page.asks('GET_ARQUIVOS')).toEqual([['GET_ARQUIVOS', []]])
  mkdirSync(join(home, 'pexa-gpt-auth', 'arquivos', 'fotos'))
  expect(await page.asks('GET_ARQUIVOS', 'default')).toEqual([['GET_ARQUIVOS', ['fotos']]])
  writeFileSync(join(home, 'pexa-gpt-auth-notas.txt'), '')
  expect(await page.asks('GET_ARQUIVOS', 'notas.txt')).toEqual([['GET_ARQUIVOS', []]])
})
