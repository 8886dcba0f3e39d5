import { Boom } from '@hapi/boom'
import { DisconnectReason, jidDecode, type WASocket } from 'baileys'
import type { ConnectionStatus } from '../../shared/whatsapp.ts'
import type { Device } from './devices.ts'
import type { Server } from './server.ts'
import type { Instance, Phone } from './types.ts'

/** The client asks every half minute whether the line still lives, and gives up 35 seconds after the last answer. */
const DEAD_LINE_IS_NOTICED_AFTER_MS = 50_000

interface Surroundings {
  server: Server
  rests(): Promise<void>
  phone(number: string): Phone
}

/** An instance of the application, known by the sessions that it opens. */
export interface Caller extends Instance {
  opens(socket: WASocket): void
  device?: Device
}

export function createCaller(id: string, { server, rests, phone }: Surroundings): Caller {
  let session: WASocket
  let status: ConnectionStatus = 'connecting'
  let qr: string | undefined

  function deviceNow(): Device | undefined {
    const { user, device = 0 } = jidDecode(session.authState.creds.me?.id) ?? {}
    return user ? server.directory.account(user).devices.get(device) : undefined
  }

  function pairedDevice(): Device {
    const device = deviceNow()
    if (!device) throw new Error(`The instance "${id}" is not paired`)
    return device
  }

  return {
    id,
    get seemsLate() {
      return deviceNow()?.seemsLate ?? false
    },
    set seemsLate(seemsLate) {
      Object.assign(pairedDevice(), { seemsLate })
    },
    get status() {
      return status
    },
    get qr() {
      return qr
    },
    get device() {
      return deviceNow()
    },
    get phone() {
      const device = deviceNow()
      return device && phone(device.account.number)
    },
    opens(socket) {
      session = socket
      status = 'connecting'
      socket.ev.on('connection.update', ({ connection, ...update }) => {
        if (session !== socket) return
        if (connection) status = connection
        if ('qr' in update || connection === 'close') qr = update.qr
      })
    },
    async drops() {
      server.lines.get(id)?.breaks()
      await rests()
    },
    async goesDead() {
      const { end } = session
      server.lines.get(id)?.dies()
      const error = new Boom('Connection was lost', { statusCode: DisconnectReason.connectionLost })
      setTimeout(() => end(error), DEAD_LINE_IS_NOTICED_AFTER_MS)
      await rests()
    },
    async closes(code, ban) {
      server.gate.close(pairedDevice(), code, ban)
      await rests()
    },
  }
}
