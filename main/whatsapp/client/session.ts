import type { BaileysEventMap, CacheStore } from 'baileys'
import type { SessionEvents, WaMessage, WaSession } from '../../../shared/whatsapp.ts'
import { inBackground } from '../../timing.ts'
import { type Credentials, openCredentials } from './credentials.ts'
import { getAllProtocolFunctions, type ProtocolSocket } from './library.ts'

const ignore = () => {}
const noopLogger = {
  level: 'silent',
  child: () => noopLogger,
  trace: ignore,
  debug: ignore,
  info: ignore,
  warn: ignore,
  error: ignore,
}

const retryCounts = new Map<string, unknown>()
/** How often each message was asked for again, counted over all sessions. */
const msgRetryCounterCache: CacheStore = {
  get: <T>(id: string) => retryCounts.get(id) as T | undefined,
  set: (id, count) => void retryCounts.set(id, count),
  del: id => void retryCounts.delete(id),
  flushAll: () => retryCounts.clear(),
}

/** Opens a session with the credentials in the folder. Without any it offers codes for pairing a phone. */
export async function openSession(folder: string): Promise<WaSession> {
  const client = await getAllProtocolFunctions()
  const credentials = await openCredentials(folder)
  const { version, isLatest } = await client.fetchLatestVersion()
  logVersion(`${version.join('.')}, a mais recente: ${isLatest ? 'sim' : 'não'}`)
  const socket = client.makeWASocket({
    syncFullHistory: false,
    msgRetryCounterCache,
    version,
    markOnlineOnConnect: true,
    auth: credentials.state,
    logger: noopLogger,
  })
  return sessionOf(socket, credentials, client.DisconnectReason.loggedOut)
}

let loggedVersion = ''
function logVersion(version: string): void {
  if (version !== loggedVersion) console.log(`📡 Versão do protocolo do WhatsApp: ${version}`)
  loggedVersion = version
}

type Translations = { [E in keyof SessionEvents]: (update: BaileysEventMap[E]) => SessionEvents[E] }

function sessionOf(socket: ProtocolSocket, credentials: Credentials, loggedOut: number): WaSession {
  /** The ids of messages that the client has yet to report as if somebody had written them. */
  const sent = new Set<string>()
  const translations: Translations = {
    'connection.update': ({ connection, qr, lastDisconnect }) => ({
      connection,
      qr,
      error: lastDisconnect?.error,
      loggedOut: statusCodeOf(lastDisconnect?.error) === loggedOut,
    }),
    'messages.upsert': ({ type, messages }) => ({
      type,
      messages: messages.filter(({ key }) => !sent.delete(key.id!)).map(withoutPoster),
    }),
  }
  let released = false
  /** How far WhatsApp's clock is ahead of this computer's. */
  let milliseconds = 0
  socket.ws.on('CB:success', ({ attrs }) => {
    if (attrs.t) milliseconds = Number(attrs.t) * 1000 - Date.now()
  })
  socket.ev.on('creds.update', () => inBackground('Credenciais do WhatsApp não gravadas', credentials.save))
  return {
    isConnected: () => socket.ws.isOpen,
    now: () => Date.now() + milliseconds,
    get user() {
      return socket.user
    },
    signalRepository: socket.signalRepository,
    on: (event, listener) =>
      socket.ev.on(event, update => {
        if (!released) inBackground(`Evento do WhatsApp (${event})`, () => listener(translations[event](update)))
      }),
    async sendMessage(chatId, content) {
      const message = await socket.sendMessage(chatId, content)
      if (message) sent.add(message.key.id!)
      return message
    },
    sendPresenceUpdate: (kind, chatId) => socket.sendPresenceUpdate(kind, chatId),
    readMessages: keys => socket.readMessages(keys),
    onWhatsApp: (...numbers) => socket.onWhatsApp(...numbers),
    logout: reason => socket.logout(reason),
    end: error => inBackground('Fim da sessão do WhatsApp', () => socket.end(error)),
    async release({ logOut = false } = {}) {
      released = true
      // Without a line nobody can be told.
      if (logOut) await socket.logout().catch(() => {})
      this.end(new Error('Sessão encerrada pelo aplicativo'))
      await credentials.close()
    },
  }
}

const statusCodeOf = (error: Error | undefined): number | undefined =>
  (error as { output?: { statusCode?: number } } | undefined)?.output?.statusCode

/** In status posts and broadcasts the client names the poster as the chat's other address. */
function withoutPoster(message: WaMessage): WaMessage {
  if (/@(s\.whatsapp\.net|lid)$/.test(message.key.remoteJid ?? '')) return message
  return { ...message, key: { ...message.key, remoteJidAlt: undefined } }
}
