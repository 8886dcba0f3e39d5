import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import {
  getChatId,
  getDownloadMediaMessage,
  openSession,
  useProtocolLibrary,
} from '../../main/whatsapp/client/index.ts'
import type { SessionEvents, WaSession } from '../../shared/whatsapp.ts'
import { until } from '../testing.ts'
import { type Addressing, createNetwork } from './index.ts'

type Batch = SessionEvents['messages.upsert']

/** A shop whose instance "default" is connected, and the batches of messages that it gets. */
async function openShop() {
  const home = await mkdtemp(join(tmpdir(), 'pexaro-'))
  onTestFinished(() => rm(home, { recursive: true }))
  const network = createNetwork()
  useProtocolLibrary(network.loadProtocol)
  const owner = network.phone('5511999990000', 'Loja')
  const batches: Batch[] = []
  const instance = () => network.instances.get('default')!

  async function connect(): Promise<WaSession> {
    const session = await openSession(join(home, 'pexa-gpt-auth'))
    session.on('messages.upsert', batch => void batches.push(batch))
    onTestFinished(() => session.release())
    return session
  }

  await connect()
  await owner.scans(await until(() => instance().qr))
  await until(() => instance().status === 'close')
  const session = await connect()
  await until(() => instance().status === 'open')
  return { network, owner, batches, instance, connect, session }
}

test.for<[Addressing, string]>([
  ['lid', 'the LID with the phone number beside it'],
  ['phone', 'the phone number with the LID beside it'],
  ['hidden', 'the LID alone, once the client has seen both'],
])('a customer has one chat, whether it is named by %s: %s', async ([addressing]) => {
  const { network, batches, session } = await openShop()
  const ana = network.phone('5511988887777', 'Ana')
  await ana.writes('Oi')
  ana.addressing = addressing
  await ana.writes('Tudo bem?')
  expect(await getChatId(batches.at(-1)!.messages[0]!, session)).toBe('5511988887777@s.whatsapp.net')
})

test('a voice note can be heard by those who got it, until its file is gone', async () => {
  const { network, batches } = await openShop()
  await network.phone('5511988887777').sends({ audio: Buffer.from('Quanto custa?'), ptt: true })
  const download = await getDownloadMediaMessage()
  const message = batches[0]!.messages[0]!
  expect(String(await download(message, 'buffer', {}))).toBe('Quanto custa?')
  network.forgetsFiles()
  await expect(download(message, 'buffer', {})).rejects.toMatchObject({ output: { statusCode: 410 } })
})

test('a message that came in during a drop is delivered afterwards, as one that was missed', async () => {
  const { network, batches, instance, connect } = await openShop()
  await instance().drops()
  await network.phone('5511988887777').writes('Tem alguém aí?')
  expect(batches).toEqual([])
  await connect()
  await until(() => batches.length > 0)
  expect(batches).toMatchObject([{ type: 'append', messages: [{ message: { conversation: 'Tem alguém aí?' } }] }])
})

test('what several customers send at the same moment arrives as one event, as from the real client', async () => {
  const { network, batches } = await openShop()
  const [ana, bia] = [network.phone('5511988887777'), network.phone('5521977776666')]
  await network.together(() => Promise.all([ana.writes('Oi'), bia.writes('Olá')]))
  await ana.writes('Tudo bem?')
  expect(batches.map(({ messages }) => messages.map(({ message }) => message?.conversation).sort())).toEqual([
    ['Oi', 'Olá'],
    ['Tudo bem?'],
  ])
})

test('a Brazilian account is found with and without the ninth digit, but has one address', async () => {
  const { network, session } = await openShop()
  const ana = network.phone('551188887777')
  const known = { jid: '551188887777@s.whatsapp.net', exists: true }
  expect(await session.onWhatsApp('5511988887777', '551188887777', '5511')).toEqual([known, known])
  await session.sendMessage('5511988887777@s.whatsapp.net', { text: 'perdida' })
  await session.sendMessage('551188887777@s.whatsapp.net', { text: 'Olá' })
  expect(ana.received).toEqual(['Olá'])
})
