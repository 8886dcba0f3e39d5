import { randomInt } from 'node:crypto'
import { basename } from 'node:path'
import * as client from 'baileys'
import type { ProtocolLibrary } from '../../main/whatsapp/client/index.ts'
import type { Account } from './accounts.ts'
import { asPhone, type Surroundings } from './phones.ts'
import { createServer } from './server.ts'
import { openSession, type Session } from './session.ts'
import type { Instance, Network, Phone } from './types.ts'

/** `rests` resolves when the application has done with what just reached it; phones wait for that. */
export function createNetwork({ rests = async () => {} }: { rests?: () => Promise<void> } = {}): Network {
  const server = createServer()
  const phones = new Map<string, Account & Phone>()
  const sessions = new Map<string, Session>()
  const instances = new Map<string, Instance>()
  /** Which instance's folder the credentials lie in. */
  const folders = new WeakMap<object, string>()

  const library: ProtocolLibrary = {
    ...client,
    default: makeSocket,
    makeWASocket: makeSocket,
    async useMultiFileAuthState(folder) {
      const opened = await client.useMultiFileAuthState(folder)
      folders.set(opened.state.creds, instanceIn(folder))
      return opened
    },
    fetchLatestBaileysVersion: async () => ({ version: client.DEFAULT_CONNECTION_CONFIG.version, isLatest: true }),
    downloadMediaMessage: server.media.download as ProtocolLibrary['downloadMediaMessage'],
  }

  function makeSocket(options: client.UserFacingSocketConfig) {
    const id = folders.get(options.auth.creds) ?? 'default'
    const { socket, session } = openSession(options, server)
    sessions.set(id, session)
    if (!instances.has(id)) instances.set(id, instanceOf(id))
    return socket
  }

  function instanceOf(id: string): Instance {
    const session = () => sessions.get(id)!
    return {
      id,
      get status() {
        return session().status
      },
      get qr() {
        return session().qr
      },
      get phone() {
        const { device } = session()
        return device?.account.devices.has(device.id) ? phone(device.account.number) : undefined
      },
      async drops() {
        session().ends('Connection Terminated', client.DisconnectReason.connectionClosed)
        await rests()
      },
    }
  }

  const around: Surroundings = {
    server,
    rests,
    shop() {
      const device = sessions.get('default')?.device
      if (!device) throw new Error('The instance "default" is not paired: say to whom, with `to(…)`')
      return device.account
    },
    scans(account, qr) {
      const session = [...sessions.values()].find(candidate => candidate.qr === qr)
      if (!session) throw new Error('No instance shows this code any longer')
      if (!account.hasAccount) throw new Error(`${account.number} has no WhatsApp`)
      server.link(account, session)
    },
    unlinks(account, instanceId) {
      const device = sessions.get(instanceId)?.device
      if (device?.account !== account) throw new Error(`${instanceId} is not linked to ${account.number}`)
      server.unlink(device)
    },
  }

  function phone(number: string, name?: string): Phone {
    const found = phones.get(number) ?? asPhone(server.directory.account(number), around)
    phones.set(number, found)
    if (name) found.name = name
    return found
  }

  const endAll = (reason: string, statusCode: number) => {
    for (const session of sessions.values()) session.ends(reason, statusCode)
  }

  return {
    loadProtocol: async () => library,
    phone,
    group(subject, ...members) {
      const id = `12036${randomInt(10 ** 13, 10 ** 14)}@g.us`
      server.openGroup(
        id,
        members.map(({ number }) => server.directory.account(number)),
      )
      return { id, subject, members }
    },
    instances,
    async together(work) {
      for (const session of sessions.values()) session.gathers(true)
      await work()
      for (const session of sessions.values()) session.gathers(false)
      await rests()
    },
    async goesDown() {
      server.isReachable = false
      endAll('Connection was lost', client.DisconnectReason.connectionLost)
      await rests()
    },
    comesBack() {
      server.isReachable = true
    },
    computerIsAhead: server.computerIsAhead,
    forgetsFiles: server.media.expire,
    close: () => endAll('Connection Terminated', client.DisconnectReason.connectionClosed),
  }
}

function instanceIn(folder: string): string {
  const [, id] = /^pexa-gpt-auth(?:-(.*))?$/.exec(basename(folder)) ?? []
  return id ?? 'default'
}
