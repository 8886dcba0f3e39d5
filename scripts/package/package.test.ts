import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { createInterface } from 'node:readline'
import { expect, onTestFinished, test } from 'vitest'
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
