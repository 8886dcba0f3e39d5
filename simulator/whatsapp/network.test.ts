import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type * as Client from 'baileys'
import { expect, onTestFinished, test } from 'vitest'
import { createClock } from '../clock.ts'
import { speechAsMp3, voiceNote } from '../services/audio.ts'
import { type ClosingCode, createNetwork, type Phone } from './index.ts'
import { warnings } from './warnings.ts'

const silent = () => {}
const logger: Client.UserFacingSocketConfig['logger'] = {
  level: 'silent',
  child: () => logger!,
  trace: silent,
  debug: silent,
  info: silent,
  warn: silent,
  error: silent,
}

/** A shop on this network whose sessions are the bare client's, and one customer. */
async function openShop(options: Partial<Client.UserFacingSocketConfig> = {}) {
  const home = await mkdtemp(join(tmpdir(), 'pexaro-'))
  onTestFinished(() => rm(home, { recursive: true }))
  const clock = createClock('2027-01-04T10:00:00-03:00')
  onTestFinished(clock.clear)
  const network = createNetwork(clock)
  onTestFinished(network.close)
  const client = (await network.loadProtocol()) as typeof Client
  const { state } = await client.useMultiFileAuthState(join(home, 'pexa-gpt-auth'))
  const messages: Client.WAMessage[] = []
  const updates: Client.WAMessageUpdate[] = []
  const closings: (Error & Partial<{ data: object; output: { statusCode: number } }>)[] = []

  async function connect(others: typeof options = {}): Promise<Client.WASocket> {
    const socket = client.makeWASocket({ auth: state, logger, emitOwnEvents: false, ...options, ...others })
    socket.ev.on('messages.upsert', event => {
      // What the phone tells its devices is no message from anybody.
      messages.push(...event.messages.filter(({ category }) => category !== 'peer'))
    })
    socket.ev.on('messages.update', event => void updates.push(...event))
    socket.ev.on('connection.update', ({ lastDisconnect }) => {
      if (lastDisconnect?.error) closings.push(lastDisconnect.error)
    })
    await clock.passes('2s')
    return socket
  }

  await connect(await client.fetchLatestWaWebVersion())
  const owner = network.phone('5511999990000', 'Loja')
  const instance = network.instances.get('default')!
  await owner.scans(instance.qr!)
  const session = await connect()
  const ana = network.phone('5511988887777', 'Ana')
  await ana.writes('Oi')
  for (const list of [messages, updates, closings]) list.length = 0
  return { ...clock, network, client, connect, session, owner, instance, ana, messages, updates, closings }
}

const jidOf = ({ number }: Phone) => `${number}@s.whatsapp.net`

test('who is known by LID is reached by LID only, and a refusal is told in the answer and in an update', async () => {
  const { session, ana, updates, passes } = await openShop()
  const answer = session.waitForMessage<Client.BinaryNode>('FIRST')
  await session.sendMessage(jidOf(ana), { text: 'Olá' }, { messageId: 'FIRST' })
  expect((await answer)?.attrs.error).toBe('463')
  await session.sendMessage(ana.lid, { text: 'Olá Ana' }, { messageId: 'SECOND' })
  await session.sendMessage(ana.lid, { text: 'Olá Ana' }, { messageId: 'SECOND' })
  await passes('1s')
  await ana.looks()
  expect(ana.received).toEqual(['Olá Ana'])
  expect(updates.map(({ key, update }) => [key.id, update.status])).toEqual([
    ['FIRST', 0],
    ['SECOND', 3],
    ['SECOND', 4],
  ])

  ana.addressing = 'phone'
  await session.sendMessage(jidOf(ana), { text: 'Até logo' })
  await passes('1s')
  expect(ana.received).toEqual(['Olá Ana', 'Até logo'])
})

test('what is sent on a dead line is lost without an error, and the close comes a minute later', async () => {
  const { session, instance, ana, closings, passes } = await openShop()
  await session.sendMessage(ana.lid, { text: 'Olá' })
  await instance.goesDead()
  await session.sendMessage(ana.lid, { text: 'Custa R$ 10' })
  await ana.writes('Alô?')
  await passes('30s')
  expect(closings).toEqual([])
  await passes('1m')
  expect(closings).toMatchObject([{ output: { statusCode: 408 } }])
  expect(ana.received).toEqual(['Olá'])
})

test('a phone that cannot read a message asks for it by LID, and waits for ever where nobody has it', async () => {
  const asked = new Set<unknown>()
  const { session, ana, passes } = await openShop({
    async getMessage({ id, remoteJid }) {
      asked.add(remoteJid)
      return id === 'KEPT' ? { conversation: 'Custa R$ 10' } : undefined
    },
  })
  ana.addressing = 'phone'
  for (const messageId of ['KEPT', 'LOST']) {
    ana.cannotRead()
    await session.sendMessage(jidOf(ana), { text: 'Custa R$ 10' }, { messageId })
    await passes('1s')
  }
  await passes('3d')
  await ana.asksAgain()
  await passes('1s')
  expect(ana.inbox.map(({ kind, text }) => text ?? kind)).toEqual(['Custa R$ 10', 'waiting'])
  expect(asked).toEqual(new Set([ana.lid]))
})

test.for<[ClosingCode, object | undefined, againAfterADay: number | undefined]>([
  [401, { tag: 'conflict' }, 401],
  [402, { reason: '402', code: '104', expire: '90000' }, 402],
  [403, { reason: '403' }, 403],
  [405, { reason: '405' }, 405],
  [406, { reason: '406' }, 406],
  [409, { reason: '409' }, 409],
  [411, undefined, 411],
  [428, undefined, undefined],
  [440, { tag: 'conflict' }, undefined],
  [500, undefined, undefined],
  [503, undefined, undefined],
  [515, undefined, undefined],
])(
  'a session that WhatsApp closes with %i says so, and the next one fares accordingly',
  async ([code, data, again]) => {
    const { instance, connect, closings, passes } = await openShop()
    await instance.closes(code, code === 402 ? { code: 104, expire: 90_000 } : undefined)
    expect(closings).toMatchObject([{ output: { statusCode: code }, ...(data && { data }) }])
    await passes('24h')
    await connect()
    expect(closings[1]?.output?.statusCode).toBe(again)
    expect(instance.status).toBe(again ? 'close' : 'open')
  },
)

test('a ban ends with its time, and a version that is new enough is let in', async () => {
  const { network, client, instance, connect, closings, passes } = await openShop()
  await instance.closes(402, { code: 101, expire: 3600 })
  await passes('61m')
  await connect()
  expect(instance.status).toBe('open')

  network.releasesVersion()
  await connect()
  expect(closings.at(-1)).toMatchObject({ output: { statusCode: 405 } })
  await connect(await client.fetchLatestWaWebVersion())
  expect(instance.status).toBe('open')
})

const text = 'Tem bolo?'

test.for<[string, (ana: Phone) => Promise<unknown>, object[]]>([
  ['cannot be decrypted', ana => ana.scrambles(), [{ messageStubType: 2 }]],
  [
    'can be decrypted when it is sent again',
    ana => ana.scrambles({ text }),
    [{ messageStubType: 2 }, { message: { conversation: text } }],
  ],
  [
    'comes from an advertisement',
    ana => ana.writesFromAd(text),
    [{ messageStubType: 2 }, { message: { conversation: text } }],
  ],
  ['can be looked at once', ana => ana.sendsOnce({ text }), [{ key: { isViewOnce: true } }]],
  ['is a missed call', ana => ana.calls(), [{ messageStubType: 40 }]],
])('what %s reaches the application as the client reports it', async ([, act, reported]) => {
  const { ana, messages, passes } = await openShop()
  await act(ana)
  await passes('10s')
  expect(messages).toMatchObject(reported)
})

test('a status post that cannot be decrypted makes the line deaf until the next session', async () => {
  const { ana, messages, connect, passes } = await openShop()
  await ana.posts()
  await passes('1s')
  messages.length = 0
  await ana.writes(text)
  await passes('1h')
  expect(messages).toEqual([])
  await connect()
  expect(messages).toMatchObject([{ message: { conversation: text } }])
})

test('a live message can look like one that has waited', async () => {
  const { session, instance, ana, passes } = await openShop()
  const types: string[] = []
  session.ev.on('messages.upsert', ({ type }) => void types.push(type))
  await ana.writes(text)
  instance.seemsLate = true
  await ana.writes(text)
  await passes('1s')
  expect(types).toEqual(['notify', 'append'])
})

test('who writes to too many strangers is locked out of new chats; too many messages and questions are refused', async () => {
  const { network, session, ana, updates, passes } = await openShop()
  const send = (phone: Phone) => session.sendMessage(phone.lid, { text: 'Promoção!' })
  const [bia, caio] = [network.phone('5521977776666'), network.phone('5531966665555')]
  Object.assign(network.limits, { strangersPerDay: 1, lookUpsPerMinute: 2 })
  for (const phone of [bia, caio, bia, ana]) await send(phone)
  await passes('1s')
  expect([ana, bia, caio].map(({ received }) => received.length)).toEqual([1, 1, 0])
  expect(await session.fetchAccountReachoutTimelock()).toMatchObject({ isActive: true })

  network.limits.messagesPerSecond = 1
  for (const phone of [ana, ana]) await send(phone)
  await passes('1s')
  expect(updates.flatMap(({ update }) => update.messageStubParameters ?? [])).toContain('429')
  expect(await session.onWhatsApp(bia.number, '5511')).toEqual([{ jid: jidOf(bia), exists: true }])
  await expect(session.onWhatsApp(caio.number)).rejects.toMatchObject({ message: 'rate-overlimit', data: 429 })
})

test('the phone is silent while a linked device is online', async () => {
  const { owner, session, connect } = await openShop()
  expect(owner.rings).toBe(false)
  await session.sendPresenceUpdate('unavailable')
  await connect({ markOnlineOnConnect: false })
  expect(owner.rings).toBe(true)
})

test('a phone warns of what it cannot show as it should', async () => {
  const { session, ana, passes } = await openShop()
  async function warningAbout(content: object, options = {}) {
    await session.sendMessage(ana.lid, content as Client.AnyMessageContent, options)
    await passes('1s')
    return ana.inbox.at(-1)!.warning
  }
  const voice = { audio: voiceNote('Olá'), ptt: true, mimetype: 'audio/ogg; codecs=opus', waveform: new Uint8Array(64) }
  expect(await warningAbout(voice)).toBeUndefined()
  expect(await warningAbout({ ...voice, waveform: undefined })).toBe(warnings.unplayable)
  expect(await warningAbout({ ...voice, audio: speechAsMp3('Olá') })).toBe(warnings.unplayable)

  ana.disappearing = 86_400
  expect(await warningAbout({ text })).toBe(warnings.staying)
  expect(await warningAbout({ text }, { ephemeralExpiration: 86_400 })).toBeUndefined()
})

test('a Brazilian account is found with and without the ninth digit, but has one address', async () => {
  const { network, session, passes } = await openShop()
  const bia = network.phone('551177776666')
  bia.addressing = 'phone'
  const known = { jid: jidOf(bia), exists: true }
  expect(await session.onWhatsApp('5511977776666', '551177776666', '5511')).toEqual([known, known])
  for (const digits of ['5511977776666', '551177776666']) {
    await session.sendMessage(`${digits}@s.whatsapp.net`, { text: digits })
  }
  await passes('1s')
  expect(bia.received).toEqual(['551177776666'])
})

test('a file can be fetched by those who got it, until it is gone', async () => {
  const { network, client, ana, messages } = await openShop()
  await ana.sends({ document: Buffer.from('Preços'), mimetype: 'text/plain' })
  expect(String(await client.downloadMediaMessage(messages[0]!, 'buffer', {}))).toBe('Preços')
  network.forgetsFiles()
  await expect(client.downloadMediaMessage(messages[0]!, 'buffer', {})).rejects.toMatchObject({
    output: { statusCode: 410 },
  })
})
