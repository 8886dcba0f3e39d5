import { generateKeyPairSync } from 'node:crypto'
import { once } from 'node:events'
import { existsSync, mkdirSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { createServer, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { buffer } from 'node:stream/consumers'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { ZipFile } from 'yazl'
import packageData from '../../package.json' with { type: 'json' }
import { publicKeyOf, release, signed } from '../../scripts/package/release.ts'
import { createWorld } from '../../simulator/testing.ts'
import { delay } from '../timing.ts'
import { ask, type Release } from './feed.ts'
import { notices } from './texts.ts'

const shown = vi.hoisted(() => [] as { title: string }[])
vi.mock('node-notifier', () => ({
  notify(notice: { title: string }, done: () => void) {
    shown.push(notice)
    done()
  },
}))
beforeEach(() => void shown.splice(0))

/** Refuses for a while to move what is new, and to delete its package, as a virus scanner on Windows does. */
const scanner = vi.hoisted(() => ({ holdsVersion: false, holdsPackage: false }))
vi.mock('node:fs/promises', async original => {
  const disk = await original<typeof import('node:fs/promises')>()
  const refusal = Object.assign(new Error('operation not permitted'), { code: 'EPERM' })
  const rename: typeof disk.rename = async (...places) => {
    if (scanner.holdsVersion) throw refusal
    await disk.rename(...places)
  }
  const rm: typeof disk.rm = async (place, options) => {
    if (scanner.holdsPackage && existsSync(join(String(place), 'package.zip'))) throw refusal
    await disk.rm(place, options)
  }
  return { ...disk, rename, rm }
})

const { privateKey } = generateKeyPairSync('ed25519')
const system = 'linux-x64'

interface Published {
  release: Release
  /** What the feed gives for the entry and for the package; after a function it says no more. */
  entry: string | Answer
  package: Buffer | Answer
}
type Answer = (response: ServerResponse) => void

async function packageOf(version: string): Promise<Buffer> {
  const zip = new ZipFile()
  zip.addBuffer(Buffer.from(JSON.stringify({ version })), 'Pexaro/app/package.json')
  zip.addBuffer(Buffer.alloc(100_000, 'program'), 'Pexaro/runtime/node', { mode: 0o755, compress: false })
  zip.end()
  return buffer(zip.outputStream)
}

/** An application of its own, and a feed that offers it a version. */
async function createShop(version = '99.0.0', change: (published: Published) => Partial<Published> = () => ({})) {
  const world = await createWorld({ paired: false })
  const file = join(world.home, 'Pexaro 99 (Linux).zip')
  writeFileSync(file, await packageOf(version))
  const genuine = await release(file, system, privateKey)
  const published = { release: JSON.parse(genuine.entry), entry: JSON.stringify(genuine), package: readFileSync(file) }
  const changed = { ...published, ...change(published) }
  const answers: Record<string, Published['entry' | 'package']> = {
    '/loja/linux-x64.json': changed.entry,
    '/loja/Pexaro%2099%20(Linux).zip': changed.package,
  }
  const { promise: silent, resolve: fallsSilent } = Promise.withResolvers<void>()
  const server = createServer(({ url }, response) => {
    const answer = answers[url!]
    if (typeof answer !== 'function') return response.writeHead(answer ? 200 : 404).end(answer)
    answer(response)
    fallsSilent()
  }).listen(0, '127.0.0.1')
  await once(server, 'listening')
  onTestFinished(() => {
    server.closeAllConnections()
    server.close()
  })
  const feed = `http://127.0.0.1:${(server.address() as AddressInfo).port}/loja`
  const exit = vi.spyOn(process, 'exit').mockReturnValue(undefined as never)
  onTestFinished(() => {
    exit.mockRestore()
    process.exitCode = undefined
  })
  const { stayUpToDate, update } = await import('./update.ts')
  const { logsArray } = await import('../state.ts')
  logsArray.splice(0)
  const place = { system, feed, publicKey: publicKeyOf(privateKey) }
  return {
    world,
    silent,
    exit,
    log: logsArray,
    versions: join(world.home, '.pexaro', 'versions'),
    update: () => update(place),
    staysUpToDate: () => stayUpToDate(place),
  }
}

test('a new version is fetched, put beside the running one, and started', async () => {
  const { world, update, versions, log, exit } = await createShop()
  // An open page would be asked first.
  world.window.close()
  await update()
  await vi.waitUntil(() => exit.mock.calls.length > 0)
  expect(process.exitCode).toBe(75)
  expect(readdirSync(versions)).toEqual(['99.0.0'])
  const runtime = join(versions, '99.0.0', 'runtime', 'node')
  expect([readFileSync(runtime).length, statSync(runtime).mode & 0o777]).toEqual([100_000, 0o700])
  expect(shown).toMatchObject([notices.available, notices.downloaded])
  expect(log).toContainEqual(expect.stringMatching(/^\[LOG\] Download speed: \d+ - Downloaded 100% \((\d+)\/\1\)$/))
})

const resigned = (release: Release, changes: Partial<Release>, key = privateKey) =>
  JSON.stringify(signed({ ...release, ...changes }, key))

const silence: Answer = () => {}
const silentHalf =
  (content: Buffer): Answer =>
  response =>
    void response.write(content.subarray(0, 50_000))

const refused: Record<string, [change: (published: Published) => Partial<Published>, reason: RegExp]> = {
  'the feed has no version': [() => ({ entry: '' }), /status 404/],
  'the feed is another page': [() => ({ entry: '<!doctype html>' }), /JSON/],
  'nobody reaches the feed': [() => ({ entry: response => response.destroy() }), /fetch failed/],
  'the feed never answers': [() => ({ entry: silence }), /timeout/],
  'the feed never ends': [() => ({ entry: 'x'.repeat(20_000) }), /maior/],
  'somebody else has signed it': [
    ({ release }) => ({ entry: resigned(release, {}, generateKeyPairSync('ed25519').privateKey) }),
    /assinatura/,
  ],
  'the entry was changed': [({ entry }) => ({ entry: String(entry).replace('99.0.0', '99.0.1') }), /assinatura/],
  'it is for another system': [({ release }) => ({ entry: resigned(release, { system: 'win32-x64' }) }), /win32-x64/],
  'its version is a path': [({ release }) => ({ entry: resigned(release, { version: '9/../../..' }) }), /Invalid/],
  'its file is a path': [({ release }) => ({ entry: resigned(release, { file: '../outra.zip' }) }), /Invalid/],
  'the disk is full': [({ release }) => ({ entry: resigned(release, { unpackedSize: 2 ** 52 }) }), /espaço/],
  'the package is cut': [published => ({ package: (published.package as Buffer).subarray(9) }), /incompleta/],
  'the package was changed': [
    published => ({ package: Buffer.from(String(published.package).replace('program', 'PROGRAM')) }),
    /incompleta|maior/,
  ],
  'the package never ends': [published => ({ package: silentHalf(published.package as Buffer) }), /terminated/],
}

test.each(Object.entries(refused))('the running version stays when %s', async (_what, [change, reason]) => {
  const { world, update, silent, versions, log, exit } = await createShop('99.0.0', change)
  const updated = update()
  await Promise.race([updated, silent])
  await world.passes('6m')
  await updated
  expect(log.filter(line => line.includes('[ERROR]'))).toEqual([expect.stringMatching(reason)])
  expect(shown.filter(({ title }) => title === notices.error.title)).toHaveLength(1)
  expect(readdirSync(versions)).toEqual([])
  expect(readdirSync(join(world.home, '.pexaro')).sort()).toEqual(['lock', 'running.json', 'versions'])
  expect(exit).not.toHaveBeenCalled()
})

test('a slow disk takes all of a package, though the server has closed the connection by then', async () => {
  const bytes = 196_000
  const server = createServer((_, response) => response.setHeader('Connection', 'close').end(Buffer.alloc(bytes)))
  await once(server.listen(0, '127.0.0.1'), 'listening')
  onTestFinished(() => void server.close())
  let taken = 0
  for await (const piece of ask(`http://127.0.0.1:${(server.address() as AddressInfo).port}`, bytes)) {
    taken += piece.length
    await delay(20)
  }
  expect(taken).toBe(bytes)
})

test('a network that comes up after the application brings the new version all the same', async () => {
  let requests = 0
  const { world, update, versions, log } = await createShop('99.0.0', ({ entry }) => ({
    entry: response => (requests++ === 0 ? response.destroy() : response.end(entry)),
  }))
  void update()
  await world.passes('15s')
  await vi.waitUntil(() => readdirSync(versions).length > 0)
  expect(log.filter(line => line.includes('[ERROR]'))).toEqual([])
})

test('a virus scanner that reads a new version for a while does not keep it from being installed', async () => {
  const { world, update, versions, log, exit } = await createShop()
  world.window.close()
  Object.assign(scanner, { holdsVersion: true, holdsPackage: true })
  void update()
  await vi.waitUntil(() => log.some(line => line.includes('not permitted')))
  await world.passes('30s')
  expect(readdirSync(versions)).toEqual([])
  scanner.holdsVersion = false
  await world.passes('31s')
  await vi.waitUntil(() => readdirSync(versions).length > 0)
  await vi.waitUntil(() => exit.mock.calls.length > 0)
  scanner.holdsPackage = false
  expect(log.filter(line => line.includes('[ERROR]'))).toEqual([])
})

test('a shop that never closes tries again the next day what was cut off', async () => {
  let downloads = 0
  const { world, staysUpToDate, log, exit } = await createShop('99.0.0', ({ package: content }) => ({
    package: response => response.end(downloads++ === 0 ? (content as Buffer).subarray(9) : content),
  }))
  world.window.close()
  const updated = staysUpToDate()
  await vi.waitUntil(() => log.some(line => line.includes('incompleta')))
  await world.passes('23h')
  expect(downloads).toBe(1)
  await world.passes('2h')
  await updated
  await vi.waitUntil(() => exit.mock.calls.length > 0)
  expect(process.exitCode).toBe(75)
})

test.each(['1.0.0', packageData.version])('version %s is no news', async version => {
  const { update, versions, log } = await createShop(version)
  await update()
  expect([log, shown, readdirSync(versions)]).toEqual([[expect.stringContaining('Checking')], [], []])
})

test('the version before this one stays until this one has proved itself', async () => {
  const { world, staysUpToDate, versions } = await createShop('1.0.0')
  mkdirSync(join(versions, '1.1.0', 'app'), { recursive: true })
  void staysUpToDate()
  await world.passes('6m')
  expect(readdirSync(versions)).toEqual(['1.1.0'])
  await world.passes('6m')
  expect(readdirSync(versions)).toEqual([])
})

test('a version that did not start is named once and never fetched again', async () => {
  const { update, versions, log } = await createShop()
  mkdirSync(join(versions, '99.0.0', 'app'), { recursive: true })
  await update()
  await update()
  expect(log.filter(line => line.includes('99.0.0'))).toEqual([expect.stringContaining('não funcionou')])
  expect(shown).toMatchObject([notices.error])
  expect(existsSync(join(versions, '99.0.0'))).toBe(false)
})
