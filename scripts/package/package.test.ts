import { spawn, spawnSync } from 'node:child_process'
import { once } from 'node:events'
import { existsSync, openSync, readdirSync, readFileSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { createInterface } from 'node:readline'
import { expect, inject, onTestFinished, test } from 'vitest'
import { until } from '../../simulator/testing.ts'
import { createComputer } from './testing.ts'

async function lineWith(beginning: string, output: NodeJS.ReadableStream): Promise<string> {
  for await (const line of createInterface(output)) {
    if (line.startsWith(beginning)) return line.slice(beginning.length)
  }
  throw new Error(`ended without a line that begins with "${beginning}"`)
}

test.runIf(process.platform === 'linux')(
  'what a shopkeeper unpacks opens on a computer without Node.js, and can be removed again',
  async () => {
    const { home, folder, env } = await createComputer()
    const application = spawn(join(folder, 'pexaro'), { env, stdio: ['ignore', 'pipe', 'inherit'] })
    onTestFinished(() => void application.kill())

    const page = await fetch(await lineWith('Pexaro: ', application.stdout))
    expect([page.status, await page.text()]).toEqual([200, expect.stringContaining('<title>Pexaro')])
    const menuEntry = await readFile(join(home, '.local/share/applications/pexaro.desktop'), 'utf8')
    expect(menuEntry).toContain(`\nExec="${folder}/pexaro"\n`)

    application.kill()
    expect(await once(application, 'exit')).toEqual([0, null])

    spawnSync(join(folder, 'remover'), { env })
    expect(existsSync(folder)).toBe(false)
    expect(readdirSync(join(home, '.local/share/applications'))).toEqual([])
    expect(existsSync(join(home, 'pexa-gpt-auth', 'settings.json'))).toBe(true)
  },
)

test.runIf(process.platform === 'linux')(
  'a package holds nothing that its dependencies have hidden, such as a stranger’s keys, and no spare programs',
  () => {
    const files = readdirSync(inject('package'), { recursive: true, encoding: 'utf8' }).map(path => basename(path))
    expect(files.filter(name => name.startsWith('.'))).toEqual([])
    // The one that shows notices on Windows 10 and newer.
    expect(files.filter(name => name.endsWith('.exe'))).toEqual(['snoretoast-x64.exe'])
  },
)

test.runIf(process.platform === 'linux')('a full disk on which the log lies, too, ends nothing', async () => {
  const { home, folder, env } = await createComputer()
  const log = openSync('/dev/full', 'w')
  const application = spawn(join(folder, 'pexaro'), { env, stdio: ['ignore', log, log] })
  onTestFinished(() => void application.kill())

  const contact = join(home, '.pexaro', 'running.json')
  const address = await until(() => existsSync(contact) && JSON.parse(readFileSync(contact, 'utf8')))
  // Each time it has something to say.
  for (let times = 0; times < 3; times++) {
    expect((await fetch(`${address}show`, { method: 'POST' })).ok).toBe(true)
  }
  application.kill()
  expect(await once(application, 'exit')).toEqual([0, null])
})
