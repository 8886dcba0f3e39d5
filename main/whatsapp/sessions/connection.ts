import { existsSync } from 'node:fs'
import { HOUR_MS } from '../../../shared/units.ts'
import type { ConnectionStatus } from '../../../shared/whatsapp.ts'
import { type Closing, endsPairing, type SessionEvents } from '../../../shared/whatsapp.ts'
import { lineOf } from '../../bot/chat/index.ts'
import { now } from '../../clock.ts'
import { loadSettings } from '../../settings/index.ts'
import { settings, socketClients } from '../../state.ts'
import { closeMaps, getAuthDir, makeFolder, openMaps } from '../../storage/index.ts'
import { after, inBackground } from '../../timing.ts'
import { openSession } from '../client/index.ts'
import { reportEnd, reportLimit, reportQrCode, reportStatus } from '../status.ts'
import {
  type Connection,
  connectionOf,
  connections,
  countClose,
  endPresence,
  endWork,
  logOnce,
  newSince,
} from './connection-state.ts'
import { pauseAfter } from './next-attempt.ts'
import { claimPairing } from './pairings.ts'
import { beginPresence, latestPresence } from './presence.ts'
import { cleanDirectory } from './session-files.ts'

const RETRY_DELAY_MS = 5000
/** Lines may stay open and bring nothing any more. A new one helps, and costs a shop without customers nothing. */
const LONGEST_SILENCE_MS = 2 * HOUR_MS

/** Opens the account's session and goes on trying; how it fares arrives as the session's events. */
export async function connectWhatsApp(instanceId: string): Promise<void> {
  if (socketClients.get(instanceId)?.isConnected()) {
    console.log(`[${instanceId}] A instância já está conectada ao WhatsApp`)
    return
  }
  await openAnew(connectionOf(instanceId))
}

function openAnew(connection: Connection): Promise<void> {
  connection.nextAttempt?.cancel()
  connection.opening ??= open(connection).finally(() => {
    connection.opening = undefined
  })
  return connection.opening
}

/** Plans the account's next attempt, in place of one that was planned before. */
export function connectLater(
  instanceId: string,
  milliseconds: number,
  connect = connectWhatsApp,
  wantedAt?: number,
): void {
  const connection = connectionOf(instanceId, wantedAt)
  connection.nextAttempt?.cancel()
  connection.nextAttempt = after(milliseconds, () =>
    inBackground(`Conexão da instância ${instanceId}`, () => connect(instanceId)),
  )
}

/**
 * Ends the account's session on purpose: it does not come back, and nothing writes into its folder any more. With
 * `logOut` the application also leaves the account's list of devices.
 */
export async function endSession(instanceId: string, { logOut = false } = {}): Promise<void> {
  const connection = connections.get(instanceId)
  if (!connection) return
  await connection.opening
  connection.nextAttempt?.cancel()
  connection.silence?.cancel()
  connections.delete(instanceId)
  socketClients.delete(instanceId)
  endPresence(connection)
  endWork(connection)
  reportEnd(instanceId)
  await connection.session?.release({ logOut })
}

export async function endAllSessions(): Promise<void> {
  await Promise.all([...connections.keys()].map(instanceId => endSession(instanceId)))
}

async function open(connection: Connection): Promise<void> {
  const { instanceId } = connection
  try {
    await clearTheWay(connection)
    // What answers customers loads with the first connection, not with the window.
    const { handleMessagesUpsert, takeUp } = await import('../../bot/router/index.ts')
    const { startBackground } = await import('../../bot/background.ts')
    openMaps(instanceId)
    // What was written since the last process ended is new, where that was a moment ago.
    connection.since ??= latestPresence(instanceId)?.since
    const session = await openSession(getAuthDir(instanceId))
    connection.session = session
    socketClients.set(instanceId, session)
    session.on('connection.update', update => {
      follow(connection, update)
      if (update.connection !== 'open') return
      connection.endBackground ??= startBackground(instanceId)
      if (connection.hasTakenUp) return
      connection.hasTakenUp = true
      inBackground(`Interrupção da instância ${instanceId}`, () => takeUp(instanceId, session, connection.since!))
    })
    session.on('messages.upsert', update => {
      expectMessages(connection)
      if (wereKept(update, connection)) lineOf(instanceId).decipheredAt = now()
      const since = newSince(connection, session)
      handleMessagesUpsert({ sock: session, messagesUpsert: update, instanceId, since })
    })
  } catch (error) {
    logOnce(connection, '❌ A conexão com o WhatsApp não pôde ser aberta:', error)
    connectLater(instanceId, RETRY_DELAY_MS)
  }
}

/** Whether WhatsApp had kept messages: they were written before the line opened. Live ones may come marked alike. */
function wereKept({ type, messages }: SessionEvents['messages.upsert'], { session, openSince = now() }: Connection) {
  const sinceWritten = session!.now() - Number(messages[0]?.messageTimestamp) * 1000
  const sinceOpened = now() - openSince
  return type === 'append' && sinceWritten > sinceOpened
}

/** Ends the account's last session, and leaves in its folder no pairing but its own. */
async function clearTheWay(connection: Connection): Promise<void> {
  const { instanceId } = connection
  const folder = getAuthDir(instanceId)
  if (!settings.has(instanceId)) loadSettings(instanceId)
  if (!settings.has(instanceId)) throw new Error('As configurações da instância não puderam ser lidas')
  await connection.session?.release()
  lineOf(instanceId).drops()
  if (connection.loggedOut) await forgetAccount(connection)
  // A copy of another account's folder is to get a phone of its own.
  if (!claimPairing(instanceId)) await forgetPairing(instanceId)
  logOnce(connection, `📁 ${existsSync(folder) ? 'Pasta da instância' : 'Criando a pasta da instância'}: ${folder}`)
  makeFolder(folder)
}

/** Removes an account's pairing, so that it offers a new code. */
async function forgetAccount(connection: Connection): Promise<void> {
  logOnce(connection, '🧹 Conta desvinculada; limpando a pasta da instância…')
  await forgetPairing(connection.instanceId)
  connection.loggedOut = false
  logOnce(connection, '🔄 Reconectando para oferecer um novo código QR…')
}

/** The window, or a turn that was under way, may have opened its maps. */
async function forgetPairing(instanceId: string): Promise<void> {
  closeMaps(instanceId)
  await cleanDirectory(getAuthDir(instanceId))
}

type Update = SessionEvents['connection.update']

function follow(connection: Connection, { connection: status, qr, closing, hasFetched, limit }: Update): void {
  const { instanceId } = connection
  if (status) {
    reportStatus(instanceId, status, closing)
    reactions[status](connection, closing!)
  }
  if (hasFetched) inBackground('Mensagens perdidas', () => lineOf(instanceId).hasFetched(connection.session!))
  if (limit) reportLimit(instanceId, limit)
  if (qr) inBackground('Código QR', () => reportQrCode(instanceId, qr))
}

/** The reason comes with a close only. */
const reactions: Record<ConnectionStatus, (connection: Connection, closing: Closing) => void> = {
  connecting(connection) {
    logOnce(connection, '⏳ Conectando ao WhatsApp…')
  },

  open(connection) {
    connection.logged.clear()
    logOnce(connection, '✅ Conectada ao WhatsApp')
    const session = connection.session!
    connection.since = newSince(connection, session)
    connection.endPresence ??= beginPresence(connection.instanceId, connection.since)
    connection.openSince = now()
    expectMessages(connection)
    lineOf(connection.instanceId).opens(session)
  },

  close(connection, closing) {
    const { instanceId } = connection
    const { reason, error } = closing
    connection.silence?.cancel()
    const milliseconds = pauseAfter(closing, countClose(connection, reason))
    const shouldReconnect = Number.isFinite(milliseconds)
    logOnce(connection, `🔌 Sem conexão (${reason}): ${error?.message ?? 'sem motivo informado'}`, { shouldReconnect })
    connection.loggedOut = endsPairing(closing)
    if (!shouldReconnect || connection.loggedOut) endPresence(connection)
    if (connection.loggedOut) endWork(connection)
    else lineOf(instanceId).drops()
    if (shouldReconnect) {
      connectLater(instanceId, milliseconds)
      reportStatus(instanceId, 'connecting')
    }
    // The window's button opens a new session where there is none.
    else socketClients.set(instanceId, undefined)
  },
}

function expectMessages(connection: Connection): void {
  connection.silence?.cancel()
  connection.silence = after(LONGEST_SILENCE_MS, () => {
    logOnce(connection, '👂 Nada chegou em duas horas; abrindo uma nova conexão…')
    inBackground('Nova conexão', () => openAnew(connection))
  })
}
