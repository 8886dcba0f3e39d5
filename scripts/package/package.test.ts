import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { existsSync, openSync, readFileSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { createInterface } from 'node:readline'
import { expect, onTestFinished, test } from 'vitest'
import { until } from '../../simulator/testing.ts'
import { createComputer } from './testing.ts'

async function lineWith(beginning: string, output: NodeJS.ReadableStream): Promise<string> {
  for await (const line of createInterface(output)) {
    if (line.startsWith(beginning)) return line.slice(beginning.length)
  }
  throw new Error(`ended without a line that begins with "${beginning}"`)
}

test.runIf(process.platform === 'linux')('what a shopkeeper unpacks opens on a computer without Node.js', async () => {
  const { home, folder, env } = await createComputer()
  const application = spawn(join(folder, 'pexaro'), { env, stdio: ['ignore', 'pipe', 'inherit'] })
  onTestFinished(() => void application.kill())

  const page = await fetch(await lineWith('Pexaro: ', application.stdout))
  expect([page.status, await page.text()]).toEqual([200, expect.stringContaining('<title>Pexaro')])
  const menuEntry = await readFile(join(home, '.local/share/applications/pexaro.desktop'), 'utf8')
  expect(menuEntry).toContain(`\nExec="${folder}/pexaro"\n`)

  application.kill()
  expect(await once(application, 'exit')).toEqual([0, null])
})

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
