import { existsSync } from 'node:fs'
import type { ConnectionStatus } from '../../../shared/channels.ts'
import type { SessionEvents, WaSession } from '../../../shared/whatsapp.ts'
import { lineEnded, lineOf } from '../../bot/chat/index.ts'
import { socketClients } from '../../state.ts'
import { getAuthDir, makeFolder } from '../../storage/index.ts'
import { after, inBackground, type Timer } from '../../timing.ts'
import { openSession } from '../client/index.ts'
import { missedAsNew } from './missed.ts'
import { reportEnd, reportQrCode, reportStatus } from './notices.ts'
import { cleanDirectory } from './session-files.ts'

const RETRY_DELAY_MS = 5000

/** An instance that is to be connected: from the first request until its session is ended on purpose. */
interface Connection {
  instanceId: string
  folder: string
  session?: WaSession
  /** The opening of a session that is under way. */
  opening?: Promise<void>
  nextAttempt?: Timer
  /** Ends what runs beside the chats, from the account's first connection to its log-out. */
  endBackground?: () => void
  /** When the instance was first connected, in milliseconds of WhatsApp's time. */
  firstOpened?: number
  /** The folder holds an account that no longer knows this device. */
  loggedOut: boolean
  /** How often that has happened since the connection was last open. */
  logOuts: number
  /** What the log was told since then. */
  said: Set<string>
}

const connections = new Map<string, Connection>()

function connectionOf(instanceId: string): Connection {
  const known = connections.get(instanceId)
  if (known) return known
  const folder = getAuthDir(instanceId)
  const connection: Connection = { instanceId, folder, loggedOut: false, logOuts: 0, said: new Set() }
  connections.set(instanceId, connection)
  return connection
}

/** Opens the instance's session and goes on trying; how it fares arrives as the session's events. */
export async function connectWhatsApp(instanceId: string): Promise<void> {
  if (socketClients.get(instanceId)?.isConnected()) {
    console.log(`[${instanceId}] A instância já está conectada ao WhatsApp`)
    return
  }
  const connection = connectionOf(instanceId)
  connection.nextAttempt?.cancel()
  connection.opening ??= open(connection).finally(() => {
    connection.opening = undefined
  })
  await connection.opening
}

/** Plans the instance's next attempt, in place of one that was planned before. */
export function connectLater(instanceId: string, milliseconds: number, connect = connectWhatsApp): void {
  const connection = connectionOf(instanceId)
  connection.nextAttempt?.cancel()
  connection.nextAttempt = after(milliseconds, () =>
    inBackground(`Conexão da instância ${instanceId}`, () => connect(instanceId)),
  )
}

/**
 * Ends the instance's session on purpose: it does not come back, and nothing writes into its folder any more. With
 * `logOut` the application also leaves the account's list of devices.
 */
export async function endSession(instanceId: string, { logOut = false } = {}): Promise<void> {
  const connection = connections.get(instanceId)
  if (!connection) return
  await connection.opening
  connection.nextAttempt?.cancel()
  connections.delete(instanceId)
  socketClients.delete(instanceId)
  connection.endBackground?.()
  lineEnded(instanceId)
  reportEnd(instanceId)
  await connection.session?.release({ logOut })
}

export async function endAllSessions(): Promise<void> {
  await Promise.all([...connections.keys()].map(instanceId => endSession(instanceId)))
}

async function open(connection: Connection): Promise<void> {
  const { instanceId, folder } = connection
  try {
    await connection.session?.release()
    lineOf(instanceId).drops()
    if (connection.loggedOut) await forgetAccount(connection)
    say(connection, `📁 ${existsSync(folder) ? 'Pasta da instância' : 'Criando a pasta da instância'}: ${folder}`)
    makeFolder(folder)
    // What answers customers loads with the first connection, not with the window.
    const { handleMessagesUpsert } = await import('../router/index.ts')
    const { startBackground } = await import('../../bot/background.ts')
    const session = await openSession(folder)
    connection.session = session
    socketClients.set(instanceId, session)
    session.on('connection.update', update => {
      follow(connection, update)
      if (update.connection === 'open') connection.endBackground ??= startBackground(instanceId)
      if (connection.loggedOut) {
        connection.endBackground?.()
        connection.endBackground = undefined
      }
    })
    session.on('messages.upsert', update => {
      const messagesUpsert = missedAsNew(update, connection.firstOpened)
      handleMessagesUpsert({ sock: session, messagesUpsert, instanceId })
    })
  } catch (error) {
    say(connection, '❌ A conexão com o WhatsApp não pôde ser aberta:', error)
    connectLater(instanceId, RETRY_DELAY_MS)
  }
}

/** Without its session files the instance offers a new code. */
async function forgetAccount(connection: Connection): Promise<void> {
  say(connection, '🧹 Conta desvinculada; limpando a pasta da instância…')
  await cleanDirectory(connection.folder)
  connection.loggedOut = false
  say(connection, '🔄 Reconectando para oferecer um novo código QR…')
}

type Update = SessionEvents['connection.update']

function follow(connection: Connection, update: Update): void {
  if (update.connection) {
    reportStatus(connection.instanceId, update.connection)
    reactions[update.connection](connection, update)
  }
  const { qr } = update
  if (qr) inBackground('Código QR', () => reportQrCode(connection.instanceId, qr))
}

const reactions: Record<ConnectionStatus, (connection: Connection, update: Update) => void> = {
  connecting(connection) {
    say(connection, '⏳ Conectando ao WhatsApp…')
  },

  open(connection) {
    connection.logOuts = 0
    connection.said.clear()
    say(connection, '✅ Conectada ao WhatsApp')
    const session = connection.session!
    connection.firstOpened ??= session.now()
    lineOf(connection.instanceId).opens(session)
  },

  close(connection, { error, loggedOut }) {
    const reason = error?.message ?? 'sem motivo informado'
    if (!loggedOut) {
      lineOf(connection.instanceId).drops()
      say(connection, `🔌 Sem conexão; tentando de novo a cada 5 segundos (${reason})`, { shouldReconnect: true })
      connectLater(connection.instanceId, RETRY_DELAY_MS)
      return
    }
    say(connection, `🔌 A conta saiu deste aparelho (${reason})`, { shouldReconnect: false })
    lineEnded(connection.instanceId)
    connection.loggedOut = true
    connection.logOuts += 1
    // When the session files cannot be removed, every attempt ends in the next log-out.
    connectLater(connection.instanceId, connection.logOuts > 1 ? RETRY_DELAY_MS : 0)
  },
}

/** Logs a line once until the connection is open again: without a network every attempt would repeat it. */
function say({ instanceId, said }: Connection, line: string, detail?: unknown): void {
  if (said.has(line)) return
  said.add(line)
  const print = detail instanceof Error ? console.error : console.log
  print(`[${instanceId}] ${line}`, ...(detail ? [detail] : []))
}
