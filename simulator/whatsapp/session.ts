import { randomBytes } from 'node:crypto'
import { EventEmitter } from 'node:events'
import { Boom } from '@hapi/boom'
import {
  type BinaryNode,
  buildPairingQRData,
  cleanMessage,
  createSignalIdentity,
  DEFAULT_CONNECTION_CONFIG,
  DisconnectReason,
  decodeMessageNode,
  generateMessageIDV2,
  generateWAMessage,
  getNextPreKeys,
  isLidUser,
  isPnUser,
  jidDecode,
  type MessageUpsertType,
  makeEventBuffer,
  type UserFacingSocketConfig,
  type WAMessage,
  type WAMessageContent,
  type WAMessageKey,
  WAMessageStatus,
  WAMessageStubType,
  type WASocket,
} from 'baileys'
import type { ProtocolSocket } from '../../main/whatsapp/client/index.ts'
import type { ConnectionStatus } from '../../shared/channels.ts'
import { underWay } from '../rest.ts'
import type { Device } from './accounts.ts'
import { transmitted } from './content.ts'
import type { Server } from './server.ts'

const CODES = 6
const FIRST_CODE_MS = 60_000
const NEXT_CODE_MS = 20_000
const PRE_KEYS = 5

/** What the application gets from the client's socket factory, as far as it is simulated. */
export interface ClientSocket
  extends Pick<
    WASocket,
    'ev' | 'user' | 'logout' | 'end' | 'sendPresenceUpdate' | 'readMessages' | 'onWhatsApp' | 'sendMessage'
  > {
  ws: ProtocolSocket['ws']
  signalRepository: { lidMapping: Pick<WASocket['signalRepository']['lidMapping'], 'getPNForLID'> }
}

/** The same session seen from WhatsApp. */
export interface Session {
  readonly status: ConnectionStatus
  /** The code that it shows at this moment. */
  readonly qr?: string
  /** The account that it belongs to, once a phone has scanned its code. */
  readonly device?: Device
  /** A phone has scanned the code: the session gets its device's identity and has to start again. */
  pairs(device: Device): void
  receives(stanza: BinaryNode['attrs'], content?: WAMessageContent): void
  /** What comes in until this is called again reaches the application as one event. */
  gathers(on: boolean): void
  ends(reason: string, statusCode: number): void
}

export function openSession(
  { auth, logger, browser = DEFAULT_CONNECTION_CONFIG.browser }: UserFacingSocketConfig,
  server: Server,
): { socket: ClientSocket; session: Session } {
  const { creds } = auth
  /** What the server says, node by node. */
  const nodes = new EventEmitter()
  const ev = makeEventBuffer(logger ?? DEFAULT_CONNECTION_CONFIG.logger)
  let status: ConnectionStatus = 'connecting'
  let isOpen = false
  let qr: string | undefined
  let nextCode: NodeJS.Timeout | undefined
  let device = creds.me && server.deviceAt(creds.me.id)
  let gathered: WAMessage[] | undefined

  ev.on('creds.update', update => Object.assign(creds, update))
  process.nextTick(connect)

  async function connect(): Promise<void> {
    ev.emit('connection.update', { connection: 'connecting', receivedPendingNotifications: false, qr: undefined })
    await nextTurn()
    if (status === 'close') return
    if (!server.isReachable) return end(failure('WebSocket Error (getaddrinfo ENOTFOUND web.whatsapp.com)', 408))
    isOpen = true
    if (creds.me) await logIn(creds.me.id)
    else showCode(CODES, FIRST_CODE_MS)
  }

  function showCode(left: number, lifetime: number): void {
    if (left === 0) return void end(failure('QR refs attempts ended', DisconnectReason.timedOut))
    const inBase64 = (key: Uint8Array) => Buffer.from(key).toString('base64')
    const [noise, identity] = [creds.noiseKey.public, creds.signedIdentityKey.public].map(inBase64)
    qr = buildPairingQRData(`2@${randomBytes(66).toString('base64')}`, noise!, identity!, creds.advSecretKey, browser)
    ev.emit('connection.update', { qr })
    nextCode = setTimeout(showCode, lifetime, left - 1, NEXT_CODE_MS)
  }

  async function logIn(address: string): Promise<void> {
    device = server.deviceAt(address)
    if (!device) return end(failure('Connection Failure', DisconnectReason.loggedOut))
    server.logIn(device, session)
    nodes.emit('CB:success', { tag: 'success', attrs: { t: String(Math.floor(server.now() / 1000)) } })
    if (creds.nextPreKeyId === 1) ev.emit('creds.update', (await getNextPreKeys(auth, PRE_KEYS)).update)
    if (status === 'close') return
    const { name, lid } = device.account
    ev.emit('creds.update', { me: { ...creds.me, id: address, name, lid } })
    status = 'open'
    ev.emit('connection.update', { connection: 'open' })
    server.deliverMissed(device)
    ev.emit('connection.update', { receivedPendingNotifications: true })
  }

  async function end(error?: Error): Promise<void> {
    if (status === 'close') return
    status = 'close'
    isOpen = false
    qr = undefined
    clearTimeout(nextCode)
    await nextTurn()
    ev.emit('connection.update', { connection: 'close', lastDisconnect: { error, date: new Date() } })
    ev.removeAllListeners('connection.update')
    ev.destroy()
  }

  /** The device that speaks; a closed session cannot. */
  function speaker(): Device {
    if (!isOpen) throw failure('Connection Closed', DisconnectReason.connectionClosed)
    if (!device) throw failure('Not logged in', DisconnectReason.loggedOut)
    return device
  }

  function receive(stanza: BinaryNode['attrs'], content?: WAMessageContent): void {
    const me = [creds.me!.id, creds.me!.lid ?? ''] as const
    const { fullMessage } = decodeMessageNode({ tag: 'message', attrs: stanza }, ...me)
    learnAddresses(fullMessage.key)
    if (content) fullMessage.message = transmitted(content)
    else fullMessage.messageStubType = WAMessageStubType.CIPHERTEXT
    cleanMessage(fullMessage, ...me)
    if (stanza.offline) upsert('append', fullMessage)
    else if (gathered) gathered.push(fullMessage)
    else upsert('notify', fullMessage)
  }

  const upsert = (type: MessageUpsertType, ...messages: WAMessage[]) => ev.emit('messages.upsert', { messages, type })

  /** The client remembers which phone number stands behind a LID from the messages that name both. */
  function learnAddresses({ remoteJid, remoteJidAlt, participant, participantAlt }: WAMessageKey): void {
    const pair = [participant || remoteJid, participantAlt || remoteJidAlt].map(address => address ?? undefined)
    const [lid, phone] = [pair.find(isLidUser), pair.find(isPnUser)].map(address => jidDecode(address)?.user)
    if (lid && phone) device?.phoneBehind.set(lid, phone)
  }

  async function getPNForLID(lid: string): Promise<string | null> {
    const { user = '', device: id = 0 } = jidDecode(lid) ?? {}
    const phone = device?.phoneBehind.get(user)
    return phone ? `${phone}:${id}@s.whatsapp.net` : null
  }

  /** The server's answer to a message for an address where nobody is. */
  const refuse = ({ key }: WAMessage) =>
    ev.emit('messages.update', [{ key, update: { status: WAMessageStatus.ERROR, messageStubParameters: ['404'] } }])

  const session: Session = {
    get status() {
      return status
    },
    get qr() {
      return qr
    },
    get device() {
      return device
    },
    pairs(linked) {
      device = linked
      const { account, id } = linked
      const signatureKey = randomBytes(32)
      ev.emit('creds.update', {
        account: { accountSignatureKey: signatureKey, accountSignature: randomBytes(64), details: randomBytes(16) },
        me: { id: account.jid.replace('@', `:${id}@`), lid: account.lid.replace('@', `:${id}@`) },
        signalIdentities: [createSignalIdentity(account.lid, signatureKey)],
        platform: 'android',
      })
      ev.emit('connection.update', { isNewLogin: true, qr: undefined })
      void end(failure('Stream Errored (restart required)', DisconnectReason.restartRequired))
    },
    receives: receive,
    gathers(on) {
      if (gathered?.length) upsert('notify', ...gathered)
      gathered = on ? [] : undefined
    },
    ends: (reason, statusCode) => void end(failure(reason, statusCode)),
  }

  const socket: ClientSocket = {
    ev,
    ws: Object.defineProperty(nodes as EventEmitter & { readonly isOpen: boolean }, 'isOpen', { get: () => isOpen }),
    get user() {
      return creds.me
    },
    signalRepository: { lidMapping: { getPNForLID } },
    end,
    async logout(reason = 'Intentional Logout') {
      if (creds.me) server.unlink(speaker())
      void end(failure(reason, DisconnectReason.loggedOut))
    },
    async sendMessage(address, content, options) {
      const written = generateWAMessage(address, content, {
        userJid: creds.me!.id,
        upload: server.media.upload,
        messageId: generateMessageIDV2(creds.me!.id),
        ...options,
      })
      // A picture gets a small one for the preview.
      const message = await underWay('a message that is written', written)
      const accepted = await server.relay(speaker(), address, message)
      process.nextTick(upsert, 'append', message)
      if (!accepted) refuse(message)
      return message
    },
    async sendPresenceUpdate(kind, address) {
      if (address) server.show(speaker(), address, kind)
    },
    async readMessages(keys) {
      speaker()
      server.markRead(keys)
    },
    async onWhatsApp(...numbers) {
      speaker()
      return server.lookUp(numbers)
    },
  }

  return { socket, session }
}

const failure = (reason: string, statusCode: number) => new Boom(reason, { statusCode })

const nextTurn = () => new Promise<void>(resolve => setImmediate(resolve))
