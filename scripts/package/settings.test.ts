import { spawnSync } from 'node:child_process'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'

const folder = mkdtempSync(join(tmpdir(), 'pexaro-'))
afterAll(() => rmSync(folder, { recursive: true }))
const faulty = join(folder, 'faulty.env')
writeFileSync(faulty, 'PEXARO_SITE_URL=site.example')

test.each([
  ['for an unknown system', 'toaster-x64', {}, /no package for toaster-x64, only for linux-x64,/],
  ['whose updates nobody signs', 'linux-x64', { PEXARO_UPDATE_URL: 'https://feed.example' }, /need both/],
  ['with settings that let none start', 'linux-x64', { PEXARO_PACKAGE_ENV: faulty }, /\nPEXARO_SITE_URL: não é/],
])('no package is made %s', (_what, system, settings, reason) => {
  const env = { ...process.env, PEXARO_UPDATE_URL: '', PEXARO_UPDATE_KEY: '', PEXARO_PACKAGE_ENV: '', ...settings }
  const { status, stderr } = spawnSync(process.execPath, [join(import.meta.dirname, 'index.ts'), system], {
    env,
    encoding: 'utf8',
  })
  expect([status, stderr]).toEqual([1, expect.stringMatching(reason)])
})
