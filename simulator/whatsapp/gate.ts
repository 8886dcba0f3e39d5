import { randomBytes, randomInt } from 'node:crypto'
import {
  type BinaryNode,
  Curve,
  DEFAULT_CONNECTION_CONFIG,
  hmacSign,
  proto,
  WA_ADV_ACCOUNT_SIG_PREFIX,
  type WAVersion,
} from 'baileys'
import type { Account } from './accounts.ts'
import { type Device, newDevice, type Refusal } from './devices.ts'
import type { Line, Listener } from './lines.ts'
import { childrenOf, node, WHATSAPP } from './nodes.ts'
import type { Ban, ClosingCode } from './types.ts'

const CODES = 6

/** A client without a phone. */
interface Candidate {
  /** The beginnings of the codes that it shows. */
  codes: string[]
  /** Its version is one that phones link no more. */
  isTooOld: boolean
  /** The secret that it has agreed to replace. */
  oldSecret?: string
}

/** The codes after which a device is not let in again: for the time of a ban, or for good. */
const LASTING: ClosingCode[] = [402, 403, 406, 409, 411]

/** Where WhatsApp lets devices in, or not, and sends them out again. */
export function createGate(accountOf: (number: string) => Account, now: () => number) {
  const candidates = new Map<Line, Candidate>()
  const unlinked = new Set<string>()
  /** The oldest version that is let in. */
  let oldest = DEFAULT_CONNECTION_CONFIG.version
  /** Today's version, which is newer than the installed client: phones link nothing older. */
  let version = successorOf(oldest)

  function link(account: Account, id: number): Device {
    const device = newDevice(account, id)
    account.devices.set(id, device)
    account.isShop = true
    return device
  }

  /** The protocol has one byte for it, and 99 stands for something else. */
  function freeId(account: Account): number {
    const id = randomInt(1, 99)
    return account.devices.has(id) || unlinked.has(nameOf(account, id)) ? freeId(account) : id
  }

  /** The device that logs in; none when it was unlinked. One linked in an earlier world is welcome. */
  function deviceOf({ username, device: id }: proto.ClientPayload): Device | undefined {
    const account = accountOf(String(username))
    if (unlinked.has(nameOf(account, id!))) return undefined
    return account.devices.get(id!) ?? link(account, id!)
  }

  const failure = ({ code, reason, until }: Refusal): BinaryNode =>
    node('failure', { reason: code, code: reason, expire: until && Math.ceil((until - now()) / 1000) })

  /** What ends a session that is open. */
  function farewell(refusal: Refusal): BinaryNode {
    const { code } = refusal
    if (code === 401) return node('stream:error', { code }, [node('conflict', { type: 'device_removed' })])
    if (code === 411) return node('ib', {}, [node('downgrade_webclient')])
    if (code === 428) return node('xmlstreamend')
    if (code === 440) return node('stream:error', {}, [node('conflict', { type: 'replaced' })])
    return [500, 503, 515].includes(code) ? node('stream:error', { code }) : failure(refusal)
  }

  function refuse(line: Line, refusal: Refusal): undefined {
    line.says(failure(refusal))
  }

  function offerCodes(line: Line, isTooOld: boolean): undefined {
    const codes = Array.from({ length: CODES }, () => `2@${randomBytes(66).toString('base64')}`)
    candidates.set(line, { codes, isTooOld })
    const references = codes.map(code => node('ref', {}, Buffer.from(code)))
    line.says(node('iq', { from: WHATSAPP, type: 'set', id: 'codes' }, [node('pair-device', {}, references)]))
  }

  function releaseVersion(): WAVersion {
    version = successorOf(version)
    oldest = version
    return version
  }

  function unlink({ account, id }: Device): void {
    account.devices.delete(id)
    unlinked.add(nameOf(account, id))
  }

  return {
    get version() {
      return version
    },
    releaseVersion,
    unlink,

    /** The device that a client logs in as; none when it is refused, or wants to be paired first. */
    enter(line: Line, client: proto.ClientPayload): Device | undefined {
      const spoken = client.userAgent!.appVersion!.tertiary!
      if (spoken < oldest[2]) return refuse(line, { code: 405 })
      if (client.devicePairingData) return offerCodes(line, spoken < version[2])
      const device = deviceOf(client)
      if (!device) return refuse(line, { code: 401 })
      if (device.refusal && now() < (device.refusal.until ?? Infinity)) return refuse(line, device.refusal)
      device.line?.says(farewell({ code: 440 }))
      Object.assign(device, { line, missed: [...device.unconfirmed], isDeaf: false, isOnline: true })
      line.says(node('success', { t: Math.floor(now() / 1000), lid: addressOf(device, 'lid') }))
      return device
    },

    /** Listens to a client that has no device yet: once it is paired, it has to log in anew. */
    waitFor: (line: Line): Listener => ({
      hears(said) {
        const candidate = candidates.get(line)
        if (candidate && said.tag === 'ack') candidate.oldSecret = said.attrs.id
        if (childrenOf(said)[0]?.tag === 'pair-device-sign') line.says(farewell({ code: 515 }))
      },
      closes() {
        candidates.delete(line)
      },
    }),

    /** A phone reads a code from a screen and takes the client behind it for its own. */
    scan(account: Account, text: string): void {
      const [code = '', , key = '', secret = ''] = text.replace(/.*#/, '').split(',')
      const found = [...candidates].find(([, { codes }]) => codes.includes(code))
      if (!found) throw new Error('No instance shows this code any longer')
      const [line, { isTooOld, oldSecret }] = found
      // The phone says that it could not link the device.
      if (isTooOld) return
      if (account.renewsSecrets && (!oldSecret || secret === oldSecret)) {
        line.says(wishToReplace(secret))
        return
      }
      candidates.delete(line)
      const device = link(account, freeId(account))
      const success = node('pair-success', {}, [
        node('device-identity', {}, identityFor(Buffer.from(key, 'base64'), Buffer.from(secret, 'base64'))),
        node('device', { jid: addressOf(device, 'jid'), lid: addressOf(device, 'lid') }),
        node('platform', { name: 'android' }),
      ])
      line.says(node('iq', { from: WHATSAPP, type: 'set', id: 'pairing' }, [success]))
    },

    close(device: Device, code: ClosingCode, ban?: Ban): void {
      const refusal = { code, reason: ban?.code, until: ban && now() + ban.expire * 1000 }
      if (LASTING.includes(code)) device.refusal = refusal
      if (code === 401) unlink(device)
      if (code === 405) releaseVersion()
      device.line?.says(farewell(refusal))
    },
  }
}

const successorOf = ([first, second, third]: WAVersion): WAVersion => [first, second, third + 1]

/** WhatsApp wants codes with another secret before it links the device. The answer names the id, and so the secret. */
const wishToReplace = (secret: string): BinaryNode =>
  node('notification', { from: WHATSAPP, type: 'companion_reg_refresh', id: secret }, [node('companion_reg_refresh')])

const nameOf = ({ number }: Account, deviceId: number): string => `${number}:${deviceId}`

const addressOf = ({ account, id }: Device, kind: 'jid' | 'lid'): string => account[kind].replace('@', `:${id}@`)

/** The phone's word that the device with this key belongs to it. */
function identityFor(deviceKey: Uint8Array, secret: Uint8Array): Uint8Array {
  const phone = Curve.generateKeyPair()
  const details = proto.ADVDeviceIdentity.encode({ rawId: 1, timestamp: 1, keyIndex: 1 }).finish()
  const accountSignature = Curve.sign(phone.private, Buffer.concat([WA_ADV_ACCOUNT_SIG_PREFIX, details, deviceKey]))
  const identity = { details, accountSignatureKey: phone.public, accountSignature }
  const signed = proto.ADVSignedDeviceIdentity.encode(identity).finish()
  return proto.ADVSignedDeviceIdentityHMAC.encode({ details: signed, hmac: hmacSign(signed, secret) }).finish()
}
