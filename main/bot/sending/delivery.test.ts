import { expect, test, vi } from 'vitest'
import { channels } from '../../../shared/channels.ts'
import type { WorldOptions } from '../../../simulator/index.ts'
import { createWorld } from '../../../simulator/testing.ts'
import type { ProtocolSocket } from '../../whatsapp/client/index.ts'

/** A shop, and Ana, who has written to it. */
async function shopAndAna(options: WorldOptions = {}) {
  const world = await createWorld(options)
  const ana = world.phone('5511988887777', 'Ana')
  await ana.writes('Oi')
  // Nothing is said before what was written meanwhile has been read.
  await world.passes('2s')
  return Object.assign(world, { ana, instance: world.network.instances.get('default')! })
}

async function chatWith(number: string) {
  const { chat } = await import('./index.ts')
  return chat('default', `${number}@s.whatsapp.net`)
}

test.each(['lid', 'phone', 'hidden'] as const)('a customer known by %s is answered', async addressing => {
  const { ana, passes } = await shopAndAna()
  ana.addressing = addressing
  void (await chatWith(ana.number)).say('Olá Ana!')
  await passes('1s')
  expect(ana.received).toEqual(['Olá Ana!'])
})

test('what is said on a dead line arrives when it is back, and once', async () => {
  const { ana, passes, instance } = await shopAndAna()
  const toAna = await chatWith(ana.number)
  void toAna.say('Olá Ana!')
  await passes('5s')
  await instance.goesDead()
  const answering = toAna.answer('Custa dez reais. Posso separar um?')
  await passes('30s')
  expect(ana.received).toEqual(['Olá Ana!'])
  await passes('2m')
  expect(await answering).toBe(true)
  expect(ana.received).toEqual(['Olá Ana!', 'Custa dez reais.', 'Posso separar um?'])
})

test('a file is uploaded once, although nothing moves for half a minute meanwhile', async () => {
  const { ana, passes, instance, network } = await shopAndAna()
  ana.addressing = 'phone'
  const sessions = vi.spyOn(await network.loadProtocol(), 'makeWASocket')
  await instance.drops()
  await passes('10s')
  const socket = sessions.mock.results[0]!.value as ProtocolSocket
  const { sendMessage } = socket
  const upload = vi.fn<typeof sendMessage>(async (address, content, options) => {
    // Node.js ends an upload after five seconds unless it is told otherwise.
    if ((options?.mediaUploadTimeoutMs ?? 5000) < 30_000) throw new Error('Upload timeout')
    return sendMessage(address, content, options)
  })
  socket.sendMessage = upload
  const menu = { document: Buffer.from('%PDF-1.7'), mimetype: 'application/pdf', fileName: 'cardápio.pdf' }
  void (await chatWith(ana.number)).send(menu, '')
  await passes('2m')
  expect(ana.inbox).toMatchObject([{ fileName: 'cardápio.pdf' }])
  expect(upload).toHaveBeenCalledOnce()
})

test('what is too much at once for WhatsApp arrives a little later', async () => {
  const { passes, network } = await shopAndAna()
  const customers = Array.from({ length: 20 }, (_, number) => network.phone(String(5521977770000 + number)))
  for (const customer of customers) await customer.writes('Oi')
  network.limits.messagesPerSecond = 3
  for (const { number } of customers) void (await chatWith(number)).say('Olá!')
  await passes('2m')
  expect(customers.map(({ received }) => received)).toEqual(customers.map(() => ['Olá!']))
})

test('what WhatsApp refuses is not repeated, nor followed by the rest; the owner reads of the limit, and others are answered', async () => {
  const { ana, passes, network, window } = await shopAndAna()
  const bia = network.phone('5521977776666', 'Bia')
  const toBia = await chatWith(bia.number)
  network.limits.strangersPerDay = 0
  const refusal = toBia.answer('Olá Bia! Temos pão fresco.').catch((error: unknown) => error)
  await passes('10s')
  expect(await refusal).toMatchObject({ limit: { isActive: true } })
  await expect(toBia.say('Desculpe!')).rejects.toMatchObject({ limit: { isActive: true } })
  const [news] = await window.hears(channels.STATUS_UPDATE, ({ trouble }) => trouble === 'limited')
  expect(news).toMatchObject({ status: 'open', until: expect.any(Number) })

  void (await chatWith(ana.number)).say('Olá Ana!')
  await expect((await chatWith(bia.number)).say('Tudo bem?')).rejects.toMatchObject({ limit: { isActive: true } })
  await bia.writes('Oi')
  await passes('6s')
  void (await chatWith(bia.number)).say('Olá Bia!')
  await passes('1s')
  expect([ana.received, bia.received]).toEqual([['Olá Ana!'], ['Olá Bia!']])
})

test('a phone that could not read a message gets it again, also days later and after a restart', async () => {
  const { ana, passes, restarts } = await shopAndAna({ settings: { AUTO_CONNECT_WHATSAPP: true } })
  ana.cannotRead()
  void (await chatWith(ana.number)).say('Olá Ana!')
  await passes('1s')
  expect(ana.received).toEqual(['Olá Ana!'])

  ana.cannotRead(10)
  void (await chatWith(ana.number)).say('Custa dez reais.')
  await passes('1s')
  expect(ana.inbox.map(({ kind }) => kind)).toEqual(['text', 'waiting'])
  await passes('48h')
  await restarts()
  await passes('10s')
  ana.cannotRead(0)
  await ana.asksAgain()
  expect(ana.received).toEqual(['Olá Ana!', 'Custa dez reais.'])
})
