import { mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { cleanDirectory } from './session-files.ts'

test('the clean-up after a log-out leaves the instance with its own data', async () => {
  vi.spyOn(console, 'log').mockImplementation(() => {})
  const folder = mkdtempSync(join(tmpdir(), 'session-files-'))
  const kept = ['arquivos', 'campanhas.json', 'followUp.json', 'settings.json', 'settings.json.1790000000000.bak']
  const removed = ['Settings.json', 'creds.json', 'session-5511.0.json', 'settings.json.old']
  for (const name of [...kept.slice(1), ...removed]) writeFileSync(join(folder, name), '{}')
  for (const name of ['arquivos', 'cache/deep']) mkdirSync(join(folder, name), { recursive: true })
  writeFileSync(join(folder, 'arquivos/preços.pdf'), '')

  await cleanDirectory(folder)
  expect(readdirSync(folder).sort()).toEqual(kept.sort())
  expect(readdirSync(join(folder, 'arquivos'))).toEqual(['preços.pdf'])
  rmSync(folder, { recursive: true })
})
