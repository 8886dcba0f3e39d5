/*
 * Takes one simulated account through the life of its connection: pairing by code, a dropped
 * session, a lost network, a logout, restarts and a second start of the program. Each test builds
 * its own world, causes something on the network, the phone or the process, and moves the world's
 * time on with passes. It then checks what the window was told, or the status that the network
 * holds for the account.
 */
import { execFile } from 'node:child_process'
import { promisify } from 'node:util'
import { toDataURL } from 'qrcode'
import { expect, test } from 'vitest'
import { channels } from '../shared/channels.ts'
import type { World } from './index.ts'
import { createWorld } from './testing.ts'

/**
 * Looked up afresh on each call, so after a restart or a new pairing a test reads what the network
 * holds now. An account that has never connected gives undefined, and reading a field of it
 * throws.
 */
const instance = ({ network }: World) => network.instances.get('default')!

/** Waits until the window is told this of the connection. */
const hearsStatus = ({ window }: World, wanted: string) =>
  window.hears(channels.STATUS_UPDATE, ({ status, instanceId }) => status === wanted && instanceId === 'default')

test('the owner scans the code in the window, and the window says that the account is connected', async () => {
  const world = await createWorld({ paired: false })
  world.window.send(channels.START_WHATS, 'default')
  const [first] = await world.window.hears(channels.START_WHATS)
  expect(first).toEqual({ instanceId: 'default', qrCodeBase64: await toDataURL(instance(world).qr!) })

  await world.passes('60s')
  const [second] = await world.window.hears(channels.START_WHATS)
  // The code has been replaced within the minute, so the scan below has to read qr again instead
  // of using the first one.
  expect(second.qrCodeBase64).not.toBe(first.qrCodeBase64)

  await world.owner.scans(instance(world).qr!)
  await world.passes('5s')
  await hearsStatus(world, 'open')
})

test('a connection that drops is repaired without the owner', async () => {
  const world = await createWorld()
  await instance(world).drops()
  await hearsStatus(world, 'close')
  await world.passes('5s')
  await hearsStatus(world, 'open')
})

test('without the internet the application keeps trying, and connects when it is back', async () => {
  const world = await createWorld()
  await world.network.goesDown()
  await world.passes('1h')
  expect(instance(world).status).toBe('close')
  world.network.comesBack()
  // After an hour of failed attempts the next one must still come within 31 seconds, so a wait
  // that kept growing beyond that would fail here.
  await world.passes('31s')
  expect(instance(world).status).toBe('open')
})

test('a phone that logs the application out gets a new code to scan, and the settings stay', async () => {
  const world = await createWorld({ settings: { GEMINI_PROMPT: 'Você atende na Padaria Sol.' } })
  await world.owner.unlinks('default')
  const [{ qrCodeBase64 }] = await world.window.hears(channels.START_WHATS)
  expect(qrCodeBase64).toBe(await toDataURL(instance(world).qr!))

  const anotherPhone = world.phone('5521977776666', 'Loja nova')
  await anotherPhone.scans(instance(world).qr!)
  await world.passes('5s')
  await hearsStatus(world, 'open')
  // toBe compares identity: the account must now hold this very phone object, not just one with an
  // equal number.
  expect(instance(world).phone).toBe(anotherPhone)
  world.window.send(channels.LOAD_SETTINGS, 'default')
  const [settings] = await world.window.hears(channels.LOAD_SETTINGS_REPLY)
  expect(settings?.GEMINI_PROMPT).toBe('Você atende na Padaria Sol.')
})

test('after a restart the account is connected again, if the owner wants it so', async () => {
  const world = await createWorld({ settings: { AUTO_CONNECT_WHATSAPP: true } })
  await world.restarts()
  await world.passes('6s')
  await hearsStatus(world, 'open')

  await world.saveSettings({ AUTO_CONNECT_WHATSAPP: false })
  await world.restarts()
  await world.passes('1h')
  // That nothing happens cannot be awaited, so a whole hour passes, against 6 seconds in the first
  // half, before the status is read.
  expect(instance(world).status).toBe('close')
})

test('a second start has the running application show its window, and ends', async () => {
  const world = await createWorld()
  const openings = async () => {
    const lines = await world.window.call('get-logs')
    return lines.filter(line => line.includes('Abrindo a janela principal')).length
  }
  expect(await openings()).toBe(1)
  // The promise settles when the second process exits and rejects on a code other than 0, so this
  // line also checks that the second start ends by itself. The log then counts 2 openings.
  await promisify(execFile)(process.execPath, ['main/main.ts'])
  expect(await openings()).toBe(2)
  expect(instance(world).status).toBe('open')
})
