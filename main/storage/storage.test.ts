import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { chmodSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import {
  clearAllAgendamentos,
  getAgendamentoFilePath,
  getAllInstances,
  getArquivosDir,
  getAuthDir,
  homeFolder,
  keepUnreadable,
  listInstances,
  readJson,
  writeJson,
} from './index.ts'

let home: string

beforeEach(() => {
  home = mkdtempSync(join(tmpdir(), 'pexaro-'))
  vi.stubEnv('HOME', home)
  for (const level of ['log', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {})
})

afterEach(() => {
  vi.unstubAllEnvs()
  vi.restoreAllMocks()
  rmSync(home, { recursive: true })
})

describe('paths', () => {
  test.each([
    ['default', 'pexa-gpt-auth'],
    ['Default', 'pexa-gpt-auth-Default'],
    ['Loja São João', 'pexa-gpt-auth-Loja São João'],
    ['foto..jpg', 'pexa-gpt-auth-foto..jpg'],
    ['', 'pexa-gpt-auth-'],
  ])('the instance "%s" lives in "%s"', (id, folder) => {
    expect(getAuthDir(id)).toBe(join(home, folder))
  })

  test.each(['../x', 'a/b', 'a\\b', 'a\nb', 'a\0b', '.', '..'])('%j cannot name a folder', id => {
    expect(() => getAuthDir(id)).toThrow()
    expect(() => getArquivosDir(id)).toThrow()
  })

  test('the home folder is the one of the moment, and nothing stands in for a missing one', () => {
    vi.stubEnv('USERPROFILE', '/users/ana')
    expect(homeFolder()).toBe(home)
    vi.stubEnv('HOME', '')
    expect(getArquivosDir()).toBe('/users/ana/pexa-gpt-auth/arquivos')
    vi.stubEnv('USERPROFILE', '')
    expect(() => getAuthDir('default')).toThrow()
    expect(getAllInstances()).toEqual([])
  })
})

describe('data files', () => {
  test('are whole at every moment, so that a process may die while it writes', async () => {
    const path = join(home, 'settings.json')
    const readText = (file: string) => (readJson(file) as { text: string }).text
    const program = `
      import { writeJson } from ${JSON.stringify(join(import.meta.dirname, 'json.ts'))}
      const text = 'x'.repeat(500_000)
      for (;;) {
        writeJson(${JSON.stringify(path)}, { text })
        process.stdout.write('.')
      }`
    for (let round = 0; round < 3; round++) {
      const writer = spawn(process.execPath, ['--input-type=module', '--eval', program])
      onTestFinished(() => void writer.kill('SIGKILL'))
      await once(writer.stdout, 'data')
      for (let look = 0; look < 10; look++) expect(readText(path)).toHaveLength(500_000)
      writer.kill('SIGKILL')
      await once(writer, 'exit')
      expect(readText(path)).toHaveLength(500_000)
      expect(readdirSync(home).length).toBeLessThanOrEqual(2)
    }
    writeJson(path, {})
    expect(readdirSync(home)).toEqual(['settings.json'])
  })

  test('belong to their owner alone, also when they were open to others before', () => {
    const path = join(home, 'settings.json')
    writeFileSync(path, '{}', { mode: 0o644 })
    writeFileSync(`${path}.tmp`, 'left over', { mode: 0o666 })
    writeJson(path, { OPENAI_KEY: 'key' })
    expect(statSync(path).mode & 0o777).toBe(0o600)
    expect(readFileSync(path, 'utf8')).toBe('{"OPENAI_KEY":"key"}')
  })

  test.skipIf(process.getuid?.() === 0).each([0o400, 0o200])('with the rights %o are not replaced', rights => {
    const path = join(home, 'settings.json')
    writeJson(path, { turn: 1 })
    chmodSync(path, rights)
    expect(() => writeJson(path, { turn: 2 })).toThrow()
    chmodSync(path, 0o600)
    expect(readJson(path)).toEqual({ turn: 1 })
  })

  test('a broken one is kept once, however often it is read, and its text reaches no message', () => {
    const path = join(home, 'settings.json')
    const broken = '{"OPENAI_KEY":"sk-secret'
    writeFileSync(path, broken)
    for (let turn = 0; turn < 3; turn++) expect(() => readJson(path)).toThrow(/^(?!.*secret)/)
    keepUnreadable(path)
    writeJson(path, {})
    const copies = readdirSync(home).filter(name => /^settings\.json\.\d+\.bak$/.test(name))
    expect(copies.map(name => readFileSync(join(home, name), 'utf8'))).toEqual([broken])
    expect(statSync(join(home, copies[0]!)).mode & 0o777).toBe(0o600)
  })
})

describe('instances', () => {
  test('are what the home folder holds, by one rule for both lists', async () => {
    for (const name of ['pexa-gpt-auth', 'pexa-gpt-auth-loja', 'pexa-gpt-auth-', 'Pexa-gpt-auth-x', 'fotos']) {
      mkdirSync(join(home, name))
    }
    writeFileSync(join(home, 'pexa-gpt-auth-notas.txt'), '')
    writeFileSync(join(home, 'pexa-gpt-auth.zip'), '')
    const ids = ['', 'default', 'loja', 'notas.txt', 'pexa-gpt-auth.zip']
    expect(getAllInstances().sort()).toEqual(ids)
    expect((await listInstances()).sort()).toEqual(ids)
  })

  test('lose their unfinished bookings at start, each on its own', () => {
    for (const id of ['default', 'loja', 'nova', 'zeta']) mkdirSync(getAuthDir(id))
    writeFileSync(join(home, 'pexa-gpt-auth-notas.txt'), '')
    writeFileSync(getAgendamentoFilePath('default'), '[{"etapa":"inicio"}]')
    mkdirSync(getAgendamentoFilePath('loja'))
    writeFileSync(getAgendamentoFilePath('zeta'), '[{"etapa":"inicio"}]')
    clearAllAgendamentos()
    expect(readFileSync(getAgendamentoFilePath('default'), 'utf8')).toBe('{}')
    expect(readFileSync(getAgendamentoFilePath('zeta'), 'utf8')).toBe('{}')
    expect(readdirSync(getAuthDir('nova'))).toEqual([])
    expect(console.error).toHaveBeenCalledOnce()
  })
})
