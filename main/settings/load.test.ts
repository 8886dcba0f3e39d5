import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { defaultSettings } from '../../shared/defaults.ts'
import { holds } from '../../simulator/testing.ts'
import { settings } from '../state.ts'
import { loadSettings, saveSettings } from './index.ts'

const showMessageBox = vi.hoisted(() => vi.fn(() => new Promise(() => {})))
vi.mock('../shell/index.ts', () => ({ showMessageBox, isPageOpen: () => true }))

let folder: string

beforeEach(() => {
  const home = mkdtempSync(join(tmpdir(), 'pexaro-'))
  folder = join(home, 'pexa-gpt-auth-loja')
  vi.stubEnv('HOME', home)
  for (const level of ['log', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {})
})

afterEach(() => {
  rmSync(process.env.HOME!, { recursive: true })
  vi.unstubAllEnvs()
  vi.clearAllMocks()
  settings.clear()
})

const read = (name: string) => readFileSync(join(folder, name), 'utf8')

function store(content: unknown): void {
  mkdirSync(folder, { recursive: true })
  writeFileSync(join(folder, 'settings.json'), typeof content === 'string' ? content : JSON.stringify(content))
}

test('a new instance starts with the defaults, in a folder for its owner alone', () => {
  loadSettings('loja')
  expect(readdirSync(folder).sort()).toEqual(['agendamento.json', 'followUp.json', 'settings.json'])
  expect(read('settings.json')).toBe(JSON.stringify(defaultSettings, null, 2))
  expect([read('agendamento.json'), read('followUp.json')]).toEqual(['{}', '[]'])
  expect(statSync(join(folder, 'settings.json')).mode & 0o777).toBe(0o600)
  expect(settings.get('loja')).toEqual(defaultSettings)
})

test('the window and the shop go on in their language when the owner adds an account', () => {
  loadSettings('default')
  settings.get('default')!.LANG = 'es'
  loadSettings('loja')
  expect(settings.get('loja')).toMatchObject({ LANG: 'es', PALAVRA_CHAVE_STATUS_OPTOUT_FOLLOWUP: 'BAJA' })
})

test('an outdated record keeps what the owner set, its old file stays, and nobody waits for a button', () => {
  const stored = { OPENAI_KEY: 'key', QUEBRAR_MENSAGENS: false, FLUXOS: [], SOMENTE_RESPONDER: ['5511988887777'] }
  store(stored)
  loadSettings('loja')
  const SOMENTE_RESPONDER = [{ nome: 'lista 1', numeros: ['5511988887777'] }]
  expect(settings.get('loja')).toEqual({ ...defaultSettings, ...stored, SOMENTE_RESPONDER, instanceId: 'loja' })
  expect(JSON.parse(read('settings.json'))).toEqual(settings.get('loja'))
  expect(read(readdirSync(folder).find(name => name.endsWith('.bak'))!)).toBe(JSON.stringify(stored))
  expect(showMessageBox).toHaveBeenCalledTimes(2)

  loadSettings('loja')
  expect(showMessageBox).toHaveBeenCalledTimes(2)
})

test('a broken file leaves the instance with what it had, or with the defaults, and is not lost by the next save', () => {
  store('{"OPENAI_KEY":"ke')
  loadSettings('loja')
  expect(settings.get('loja')).toEqual(defaultSettings)
  expect(read('settings.json')).toBe('{"OPENAI_KEY":"ke')

  saveSettings('loja', { ...defaultSettings, LANG: 'es' })
  store('')
  loadSettings('loja')
  expect(settings.get('loja')?.LANG).toBe('es')
  expect(readdirSync(folder).map(name => name.endsWith('.bak') && read(name))).toContain('{"OPENAI_KEY":"ke')
})

test('nothing takes the place of settings that something else holds', () => {
  store({ ...defaultSettings, OPENAI_KEY: 'key' })
  const letsGo = holds(join(folder, 'settings.json'))
  loadSettings('loja')
  expect(settings.has('loja')).toBe(false)
  letsGo()
  loadSettings('loja')
  expect(settings.get('loja')?.OPENAI_KEY).toBe('key')
})

test('nothing that somebody wrote into the file by hand keeps the customers from an answer', () => {
  const numeros = [5511988887777, null, '5511977776666']
  const stored = {
    AI_SELECTED: 'ChatGPT',
    PALAVRA_CHAVE: 123,
    HORAS_PARA_REATIVAR_IA: 1.5,
    TEMPO_INATIVIDADE_FOLLOW_UP: '30 minutos',
    IA_FOLLOW_UP: 'gemini',
    FOLLOW_UP: 'Habilitada',
    FLUXOS: null,
    CAMPOS: [],
    HORARIOS: { ...defaultSettings.HORARIOS, segunda: null },
    SOMENTE_RESPONDER: [null, { nome: 'vip', numeros }, { nome: 'amigos', numeros: null }],
    NAO_RESPONDER: 'ninguém',
    LISTA_DE_ARQUIVOS_COMPLETA: [{ nome: 'lista 1', arquivos: ['a.pdf', 'b.pdf'], prompts: [null, 'preços'] }],
    OUTRA: null,
  }
  const text = `\uFEFF${JSON.stringify({ ...defaultSettings, ...stored })}`
  store(text)
  loadSettings('loja')
  const { FLUXOS, ...repaired } = stored
  expect(settings.get('loja')).toEqual({
    ...defaultSettings,
    ...repaired,
    AI_SELECTED: 'GPT',
    PALAVRA_CHAVE: '123',
    TEMPO_INATIVIDADE_FOLLOW_UP: 30,
    IA_FOLLOW_UP: 'GEMINI',
    FOLLOW_UP: 'habilitada',
    CAMPOS: defaultSettings.CAMPOS,
    HORARIOS: defaultSettings.HORARIOS,
    SOMENTE_RESPONDER: [
      { nome: 'vip', numeros: ['5511988887777', '', '5511977776666'] },
      { nome: 'amigos', numeros: [] },
    ],
    NAO_RESPONDER: defaultSettings.NAO_RESPONDER,
    LISTA_DE_ARQUIVOS_COMPLETA: [
      { nome: 'lista 1', arquivos: ['a.pdf', 'b.pdf'], prompts: ['', 'preços'], mensagens: [] },
    ],
  })
  expect(read(readdirSync(folder).find(name => name.endsWith('.bak'))!)).toBe(text)
})

test('a file that lacks nothing needs no copy, whatever the order of its settings', () => {
  store(Object.fromEntries(Object.entries(defaultSettings).reverse()))
  loadSettings('loja')
  expect(settings.get('loja')).toEqual(defaultSettings)
  expect(readdirSync(folder).sort()).toEqual(['agendamento.json', 'followUp.json', 'settings.json'])
})

test('an instance works with its own settings, also when the disk takes no new file', () => {
  loadSettings('loja')
  store({ ...defaultSettings, OPENAI_KEY: 'key' })
  mkdirSync(join(folder, '.draft'))
  loadSettings('loja')
  expect(settings.get('loja')?.OPENAI_KEY).toBe('key')
  expect(console.error).toHaveBeenCalledOnce()
})
