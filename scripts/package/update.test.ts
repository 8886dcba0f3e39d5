import { execFileSync, spawn } from 'node:child_process'
import { generateKeyPairSync } from 'node:crypto'
import { once } from 'node:events'
import { createReadStream, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { basename, dirname, join } from 'node:path'
import { createInterface } from 'node:readline'
import { pathToFileURL } from 'node:url'
import { WA_CERT_DETAILS } from 'baileys'
import { expect, inject, onTestFinished, test } from 'vitest'
import { channels } from '../../shared/channels.ts'
import { createWorld, until } from '../../simulator/testing.ts'
import { openExchange } from '../../simulator/whatsapp/lines.ts'
import { createServer as createWhatsApp } from '../../simulator/whatsapp/server.ts'
import { openWindow } from '../../simulator/window.ts'
import { archive } from './archive.ts'
import { publicKeyOf, release } from './release.ts'
import { thisSystem } from './systems.ts'
import { createComputer } from './testing.ts'

const { privateKey } = generateKeyPairSync('ed25519')

/** Changes a package, whose files are linked to those of others, by files of its own. */
function put(folder: string, files: Record<string, string>): void {
  for (const [name, content] of Object.entries(files)) {
    const path = join(folder, name)
    mkdirSync(dirname(path), { recursive: true })
    rmSync(path, { force: true })
    writeFileSync(path, content, { mode: 0o700 })
  }
}

/** Packs a version that crashes at once, and one that works. */
async function makeVersions(home: string): Promise<string[]> {
  const [broken, whole] = [join(home, 'broken', 'Pexaro'), join(home, 'whole', 'Pexaro')]
  put(broken, { 'app/package.json': '{"version":"99.0.0"}', 'runtime/node': '#!/bin/sh\nkill -ABRT $$' })
  mkdirSync(dirname(whole))
  execFileSync('cp', ['--archive', '--link', inject('package'), whole])
  put(whole, {
    'app/package.json': '{"version":"99.0.1","type":"module"}',
    'app/dist/window/index.html': 'Pexaro 99.0.1',
  })
  const folders = [broken, whole].map(dirname)
  for (const folder of folders) await archive(folder, `${folder}.zip`, { compress: false })
  return folders.map(folder => `${folder}.zip`)
}

/** Offers one version after another, and the last one for good. */
async function openFeed(zips: string[]): Promise<string> {
  const entries: string[] = []
  for (const zip of zips) entries.push(JSON.stringify(await release(zip, thisSystem, privateKey)))
  const server = createServer(({ url }, response) => {
    const zip = zips.find(path => url === `/${basename(path)}`)
    if (zip) createReadStream(zip).pipe(response)
    else response.end(entries.length > 1 ? entries.shift() : entries[0])
  }).listen(0, '127.0.0.1')
  await once(server, 'listening')
  onTestFinished(() => void server.close())
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}`
}

/** A WhatsApp that remembers who has logged in, and what leads a package to it. */
async function openWhatsApp() {
  const { answer } = createWhatsApp({
    strangersPerDay: Infinity,
    messagesPerSecond: Infinity,
    lookUpsPerMinute: Infinity,
  })
  const logins: string[] = []
  const { addressFor, close } = await openExchange((line, client) => {
    logins.push(`${client.username}:${client.device}@s.whatsapp.net`)
    return answer(line, client)
  })
  onTestFinished(close)
  const env = {
    NODE_OPTIONS: `--import ${pathToFileURL(join(import.meta.dirname, 'own-whatsapp.ts'))}`,
    TEST_WHATSAPP: addressFor('default'),
    TEST_CERTIFICATE: Buffer.from(WA_CERT_DETAILS.PUBLIC_KEY).toString('base64'),
  }
  return { logins, env }
}

/** Starts a package and gathers the address of each window that it opens. */
function open(folder: string, env: Record<string, string>) {
  const application = spawn(join(folder, 'pexaro'), { env, stdio: ['ignore', 'pipe', 'pipe'] })
  onTestFinished(() => void application.kill())
  const windows: string[] = []
  for (const output of [application.stdout, application.stderr]) {
    createInterface(output).on('line', line => {
      console.log(line)
      if (line.startsWith('Pexaro: ')) windows.push(line.slice('Pexaro: '.length))
    })
  }
  return { application, windows }
}

test.runIf(process.platform === 'linux')(
  'an installed Pexaro gets over a broken version, installs the next, and gets over a crash: the shop stays connected',
  async () => {
    const { home, folder, env } = await createComputer()
    const shop = await createWorld({ home, paired: true, settings: { GATILHO_ATIVAR_IA: 'Acorde' } })
    await shop.ends()
    const feed = await openFeed(await makeVersions(home))
    const build = { system: thisSystem, feed, publicKey: publicKeyOf(privateKey) }
    put(folder, { 'app/build.json': JSON.stringify(build) })
    const whatsApp = await openWhatsApp()
    const { application, windows } = open(folder, { ...env, ...whatsApp.env })

    const window = await openWindow(await until(() => windows[0]))
    window.send(channels.START_WHATS, 'default')
    await window.hears(channels.STATUS_UPDATE, ({ status }) => status === 'open')
    await window.hears('update-installed')
    window.send('restart-now')

    // The second one is that of the old version, which has come back.
    const address = await until(() => windows[2])
    expect(await (await fetch(address!)).text()).toBe('Pexaro 99.0.1')
    const newWindow = await openWindow(address!)
    newWindow.send(channels.LOAD_SETTINGS, 'default')
    const [settings] = await newWindow.hears(channels.LOAD_SETTINGS_REPLY)
    expect(settings).toMatchObject({ GATILHO_ATIVAR_IA: 'Acorde', AUTO_CONNECT_WHATSAPP: false })
    await newWindow.hears(channels.STATUS_UPDATE, ({ status }) => status === 'open')

    const crashing = execFileSync('pgrep', ['--parent', `${application.pid}`], { encoding: 'utf8' })
    process.kill(Number(crashing), 'SIGKILL')
    const lastWindow = await openWindow(await until(() => windows[3]!))
    await lastWindow.hears(channels.STATUS_UPDATE, ({ status }) => status === 'open')
    expect((await lastWindow.call('get-logs')).join()).toContain('O Pexaro parou de repente')

    const { me } = JSON.parse(readFileSync(join(home, 'pexa-gpt-auth', 'creds.json'), 'utf8'))
    expect(new Set(whatsApp.logins)).toEqual(new Set([me.id]))
    expect(readdirSync(join(home, '.pexaro', 'versions')).sort()).toEqual(['99.0.0.failed', '99.0.1'])

    application.kill()
    await once(application, 'exit')
  },
  // Half a minute on an idle computer.
  600_000,
)
