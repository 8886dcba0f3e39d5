import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import type { Dialog } from '../../shared/dialogs.ts'
import { told } from '../../shared/told.ts'

const question: Dialog = {
  kind: 'message',
  type: 'warning',
  title: 'Restaurar',
  message: 'Substituir?',
  buttons: ['Cancelar', 'Substituir'],
  defaultId: 0,
  cancelId: 0,
}
const file: Dialog = { kind: 'open', title: 'Abrir', folder: '/home/ana', filters: [] }

/** Puts a program in the place of the desktop's own. */
function installZenity(script: string): string {
  const programs = mkdtempSync(join(tmpdir(), 'pexaro-'))
  onTestFinished(() => {
    rmSync(programs, { recursive: true })
    vi.unstubAllEnvs()
  })
  writeFileSync(join(programs, 'zenity'), `#!/bin/sh\n${script}\n`, { mode: 0o700 })
  for (const [name, value] of Object.entries({ PATH: programs, DISPLAY: ':9', PEXARO_BROWSER: '', HOME: programs }))
    vi.stubEnv(name, value)
  return programs
}

test.runIf(process.platform === 'linux').each([
  ['accepts', question, 'exit 0', 1],
  ['cancels', question, 'exit 1', 0],
  ['chooses a file', file, 'echo "/home/ana/loja 1.pexa"', '/home/ana/loja 1.pexa'],
  ['chooses no file', file, 'exit 1', null],
  ['sees no dialog', question, 'echo "cannot open display: :9" >&2; exit 1', undefined],
  ['sees it break', file, 'kill -9 $$', undefined],
])('a person who %s', async (_what, dialog, zenity, answer) => {
  installZenity(zenity)
  const { askSystem } = await import('./system-dialogs.ts')
  expect(await askSystem(dialog)).toBe(answer)
})

test.runIf(process.platform === 'linux')('an English owner is asked in English by the system as well', async () => {
  const home = installZenity('echo "$@" > "$HOME/asked"')
  mkdirSync(join(home, 'pexa-gpt-auth'))
  writeFileSync(join(home, 'pexa-gpt-auth', 'settings.json'), '{"LANG": "en"}')
  const { askSystem } = await import('./system-dialogs.ts')
  await askSystem({
    ...question,
    message: told.replaceAccount.replace('{{account}}', 'loja'),
    detail: told.replacedWithIt,
  })
  const asked = readFileSync(join(home, 'asked'), 'utf8')
  expect(asked).toMatch(/The account "loja" exists already.*Its present settings.*--ok-label=Replace/s)
})
