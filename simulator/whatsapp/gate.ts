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

/** Codes after which the same device is not let in again. */
const LASTING: ClosingCode[] = [402, 403, 406, 409, 411]

/** Where WhatsApp decides who comes in, and sends people out again. */
export function createGate(accountOf: (number: string) => Account, now: () => number) {
  /** Who shows a code, by its beginning. */
  const codes = new Map<string, Line>()
  const unlinked = new Set<string>()
  let version = DEFAULT_CONNECTION_CONFIG.version

  /** The device that logs in; none when it was unlinked. One linked in an earlier world is welcome. */
  function deviceOf({ username, device: id = 0 }: proto.ClientPayload): Device | undefined {
    const account = accountOf(String(username))
    if (unlinked.has(nameOf(account, id!))) return undefined
    return account.devices.get(id!) ?? link(account, id!)
  }

  function link(account: Account, id: number): Device {
    const device = newDevice(account, id)
    account.devices.set(id, device)
    account.isShop = true
    return device
  }

  /** The device that a client has logged in as; without one it was refused, or shows codes. */
  function enter(line: Line, client: proto.ClientPayload): Device | undefined {
    if (isOlder(client.userAgent!.appVersion!, version)) return refuse(line, { code: 405 })
    if (client.devicePairingData) return offerCodes(line)
    const device = deviceOf(client)
    if (!device) return refuse(line, { code: 401 })
    if (device.refusal && now() < (device.refusal.until ?? Infinity)) return refuse(line, device.refusal)
    device.line?.says(farewell({ code: 440 }))
    Object.assign(device, { line, isBehind: true, isDeaf: false, isOnline: true })
    line.says(node('success', { t: Math.floor(now() / 1000), lid: device.account.lid.replace('@', `:${device.id}@`) }))
    return device
  }

  function refuse(line: Line, refusal: Refusal): undefined {
    line.says(failure(refusal))
  }

  const failure = ({ code, reason, until }: Refusal) =>
    node('failure', { reason: code, code: reason, expire: until && Math.ceil((until - now()) / 1000) })

  function offerCodes(line: Line): undefined {
    const offered = Array.from({ length: CODES }, () => `2@${randomBytes(66).toString('base64')}`)
    for (const code of offered) codes.set(code, line)
    const references = offered.map(code => node('ref', {}, Buffer.from(code)))
    line.says(node('iq', { from: WHATSAPP, type: 'set', id: 'codes' }, [node('pair-device', {}, references)]))
  }

  /** How a session is told to end; what is no failure to log in is an error of the running stream. */
  function farewell({ code, ...why }: Refusal): BinaryNode {
    if (code === 401) return node('stream:error', { code }, [node('conflict', { type: 'device_removed' })])
    if (code === 440) return node('stream:error', {}, [node('conflict', { type: 'replaced' })])
    if (code === 411) return node('ib', {}, [node('downgrade_webclient')])
    if (code === 428) return node('xmlstreamend')
    if ([500, 503, 515].includes(code)) return node('stream:error', { code })
    return failure({ code, ...why })
  }

  return {
    enter,

    get version() {
      return version
    },

    releaseVersion(): WAVersion {
      version = [version[0], version[1], version[2] + 1]
      return version
    },

    /** A phone reads a code from a screen; the client then gets the device's identity and has to start again. */
    scan(account: Account, text: string): void {
      const [code = '', , identityKey = '', secret = ''] = text.replace(/.*#/, '').split(',')
      const line = codes.get(code)
      if (!line) throw new Error('No instance shows this code any longer')
      codes.delete(code)
      const device = link(account, randomInt(1, 10_000))
      const name = (address: string) => address.replace('@', `:${device.id}@`)
      line.says(
        node('iq', { from: WHATSAPP, type: 'set', id: 'pairing' }, [
          node('pair-success', {}, [
            node('device-identity', {}, identityFor(Buffer.from(identityKey, 'base64'), Buffer.from(secret, 'base64'))),
            node('device', { jid: name(account.jid), lid: name(account.lid) }),
            node('platform', { name: 'android' }),
          ]),
        ]),
      )
    },

    /** What a client says that has no device yet. */
    waiter: (line: Line): Listener => ({
      hears(said) {
        if (childrenOf(said)[0]?.tag === 'pair-device-sign') line.says(farewell({ code: 515 }))
      },
      closes() {
        for (const [code, owner] of codes) if (owner === line) codes.delete(code)
      },
    }),

    close(device: Device, code: ClosingCode, ban?: Ban): void {
      const refusal = { code, reason: ban?.code, until: ban && now() + ban.expire * 1000 }
      if (LASTING.includes(code)) device.refusal = refusal
      if (code === 405) this.releaseVersion()
      device.line?.says(farewell(refusal))
    },

    unlink(device: Device): void {
      device.account.devices.delete(device.id)
      unlinked.add(nameOf(device.account, device.id))
      device.line?.says(farewell({ code: 401 }))
    },
  }
}

const nameOf = ({ number }: Account, deviceId: number) => `${number}:${deviceId}`

function isOlder({ tertiary }: proto.ClientPayload.UserAgent.IAppVersion, [, , newest]: WAVersion): boolean {
  return tertiary! < newest
}

/** The phone's word that the device with this key belongs to it. */
function identityFor(deviceKey: Uint8Array, secret: Uint8Array): Uint8Array {
  const phoneKey = Curve.generateKeyPair()
  const details = proto.ADVDeviceIdentity.encode({ rawId: 1, timestamp: 1, keyIndex: 1 }).finish()
  const signed = proto.ADVSignedDeviceIdentity.encode({
    details,
    accountSignatureKey: phoneKey.public,
    accountSignature: Curve.sign(phoneKey.private, Buffer.concat([WA_ADV_ACCOUNT_SIG_PREFIX, details, deviceKey])),
  }).finish()
  return proto.ADVSignedDeviceIdentityHMAC.encode({ details: signed, hmac: hmacSign(signed, secret) }).finish()
}
