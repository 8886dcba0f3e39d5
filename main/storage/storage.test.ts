import { spawn, spawnSync } from 'node:child_process'
import { once } from 'node:events'
import {
  chmodSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import {
  applicationFolderPath,
  clearAllAgendamentos,
  getAgendamentoFilePath,
  getAllInstances,
  getArquivosDir,
  getAuthDir,
  homeFolder,
  readJson,
  tidyUp,
  writeJson,
} from './index.ts'

vi.mock('node:fs', async importActual => {
  const actual = await importActual<typeof import('node:fs')>()
  return { ...actual, renameSync: vi.fn(actual.renameSync) }
})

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

  test('a broken one is kept once when it is replaced, and its text reaches no message', () => {
    const path = join(home, 'settings.json')
    const broken = '{"OPENAI_KEY":"sk-secret'
    writeJson(path, {})
    writeFileSync(path, broken)
    expect(() => readJson(path)).toThrow(/^(?!.*secret)/)
    for (let turn = 0; turn < 3; turn++) writeJson(path, { turn })
    const copies = readdirSync(home).filter(name => /^settings\.json\.\d+\.bak$/.test(name))
    expect(copies.map(name => readFileSync(join(home, name), 'utf8'))).toEqual([broken])
    expect(statSync(join(home, copies[0]!)).mode & 0o777).toBe(0o600)
  })

  test('wait about a second for a virus scanner that holds them', () => {
    const path = join(home, 'settings.json')
    const rename = vi.mocked(renameSync)
    const refuse = () => {
      throw Object.assign(new Error('operation not permitted'), { code: 'EPERM' })
    }
    for (let attempt = 0; attempt < 5; attempt++) rename.mockImplementationOnce(refuse)
    writeJson(path, { turn: 1 })

    rename.mockImplementation(refuse)
    const start = performance.now()
    expect(() => writeJson(path, { turn: 2 })).toThrow('not permitted')
    expect(performance.now() - start).toBeGreaterThan(900)
    rename.mockReset()
    expect(readJson(path)).toEqual({ turn: 1 })
    expect(readdirSync(home)).toEqual(['settings.json'])
  })
})

test('a folder that is replaced is the old one or the new one, at whichever step the process dies', async () => {
  /** The program's exit code; null when it died before that step on the disk. */
  const replaceUntil = (step: number) => {
    const program = `
      import fs from 'node:fs'
      import { syncBuiltinESMExports } from 'node:module'
      let steps = 0
      for (const [place, name] of [[fs, 'renameSync'], [fs.promises, 'rm']]) {
        const work = place[name]
        place[name] = (...order) => (++steps === ${step} ? process.kill(process.pid, 'SIGKILL') : work(...order))
      }
      syncBuiltinESMExports()
      const { getAuthDir, replaceFolder, settleFolder, startSuccessor } = await import('${import.meta.dirname}/index.ts')
      const folder = getAuthDir('loja')
      const successor = await startSuccessor(folder)
      for (const name of ['creds.json', 'settings.json']) fs.writeFileSync(successor + '/' + name, 'new')
      replaceFolder(folder, () => {})
      await settleFolder(folder)`
    return spawnSync(process.execPath, ['--input-type=module', '--eval', program], { env: { HOME: home } }).status
  }
  const folder = getAuthDir('loja')
  const states: string[] = []
  for (let step = 1, status: number | null = null; status !== 0; step++) {
    mkdirSync(folder, { recursive: true })
    for (const name of ['creds.json', 'settings.json']) writeFileSync(join(folder, name), 'old')
    status = replaceUntil(step)
    await tidyUp()
    states.push(['creds.json', 'settings.json'].map(name => readFileSync(join(folder, name), 'utf8')).join())
    expect(readdirSync(applicationFolderPath())).toEqual([])
    expect(readdirSync(home).sort()).toEqual(['.pexaro', 'pexa-gpt-auth-loja'])
  }
  expect(states).toEqual([...Array(4).fill('old,old'), ...Array(3).fill('new,new')])
})

test('the start closes what others could read, and removes what a crash left of files', async () => {
  const folder = getAuthDir('default')
  mkdirSync(join(folder, 'arquivos'), { recursive: true, mode: 0o755 })
  const left = ['.draft', 'arquivos/.draft', 'resposta-audio-3EB0.mp3']
  for (const name of [...left, 'arquivos/preços.tmp', 'creds.json']) writeFileSync(join(folder, name), '')
  await tidyUp()
  expect(statSync(folder).mode & 0o777).toBe(0o700)
  expect(readdirSync(folder, { recursive: true }).sort()).toEqual(['arquivos', 'arquivos/preços.tmp', 'creds.json'])
  expect(readdirSync(applicationFolderPath())).toEqual([])
})

describe('instances', () => {
  test('are what the home folder holds, by their folders’ names', () => {
    for (const name of ['pexa-gpt-auth', 'pexa-gpt-auth-loja', 'pexa-gpt-auth-', 'Pexa-gpt-auth-x', 'fotos']) {
      mkdirSync(join(home, name))
    }
    writeFileSync(join(home, 'pexa-gpt-auth-notas.txt'), '')
    writeFileSync(join(home, 'pexa-gpt-auth.zip'), '')
    const ids = ['', 'default', 'loja', 'notas.txt', 'pexa-gpt-auth.zip']
    expect(getAllInstances().sort()).toEqual(ids)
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
