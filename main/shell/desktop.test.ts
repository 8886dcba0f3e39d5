/*
 * Runs startWithSystem on Linux with a temporary HOME and a stubbed starter path, and tells from
 * the autostart file whether an entry was made.
 */
import { existsSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { startWithSystem } from './desktop.ts'

test.runIf(process.platform === 'linux')(
  'the system starts with an installed Pexaro, but not with one that macOS has moved aside for a while',
  async () => {
    const home = mkdtempSync(join(tmpdir(), 'pexaro-'))
    onTestFinished(() => rmSync(home, { recursive: true }))
    vi.stubEnv('HOME', home)
    // startWithSystem does nothing unless the started script is main.ts.
    process.argv[1] = join(import.meta.dirname, '..', 'main.ts')
    const startsWith = async (application: string) => {
      vi.stubEnv('PEXARO_STARTER', `${application}/Contents/Resources/pexaro`)
      await startWithSystem()
      return existsSync(join(home, '.config', 'autostart', 'Pexaro.desktop'))
    }
    // The refused path goes first: an entry left by the accepted one would fail this check.
    expect(await startsWith('/private/var/folders/zz/T/AppTranslocation/0A1B/d/Pexaro.app')).toBe(false)
    expect(await startsWith('/Applications/Pexaro.app')).toBe(true)
  },
)
