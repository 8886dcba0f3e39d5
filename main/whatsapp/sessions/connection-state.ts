import { MINUTE_MS } from '../../../shared/units.ts'
import type { CloseReason, WaSession } from '../../../shared/whatsapp.ts'
import { lineEnded } from '../../bot/chat/index.ts'
import { now } from '../../clock.ts'
import type { Timer } from '../../timing.ts'

/** A line that holds for so long begins to count its closes anew. */
const STABLE_MS = MINUTE_MS

/** An account that is to be connected: from the first request until its session is ended on purpose. */
export interface Connection {
  instanceId: string
  session?: WaSession
  /** The opening of a session that is under way. */
  opening?: Promise<void>
  nextAttempt?: Timer
  /** Ends what runs beside the chats, from the account's first connection to its log-out. */
  endBackground?: () => void
  /** Set while the next process is told that the account is connected. */
  endPresence?: () => void
  /** The messages that the last process had not seen to have been taken in again. */
  hasTakenUp?: boolean
  /** When it was first to be connected, by the clock that counts how long this process runs. */
  wantedAt: number
  /** From when on what is written is new, in milliseconds of WhatsApp's time; unknown before the first connection. */
  since?: number
  /** When the open session was opened, in milliseconds since 1970. */
  openSince?: number
  /** Opens the line anew when it has been silent for too long. */
  silence?: Timer
  /** Why it closed last, and how many times in a row. */
  closed?: { reason: CloseReason; times: number }
  /** The account no longer knows this device: its pairing has to go before the next attempt. */
  loggedOut: boolean
  /** The lines that the log has got since the connection was last open. */
  logged: Set<string>
}

export const connections = new Map<string, Connection>()

export function connectionOf(instanceId: string, wantedAt = performance.now()): Connection {
  const known = connections.get(instanceId)
  if (known) return known
  const connection: Connection = { instanceId, wantedAt, loggedOut: false, logged: new Set() }
  connections.set(instanceId, connection)
  return connection
}

/** Has the account answer and remind nobody any more. */
export function endWork(connection: Connection): void {
  connection.endBackground?.()
  connection.endBackground = undefined
  lineEnded(connection.instanceId)
}

/** Tells the next process that it need not connect the account again. */
export function endPresence(connection: Connection): void {
  connection.endPresence?.()
  connection.endPresence = undefined
}

/** From when on what is written is new, in milliseconds of WhatsApp's time: since the account was to be connected. */
export const newSince = ({ since, wantedAt }: Connection, session: WaSession): number =>
  since ?? session.now() - (performance.now() - wantedAt)

/** Notes a close, and gives how many times in a row the account has closed for this reason. */
export function countClose(connection: Connection, reason: CloseReason): number {
  const { closed, openSince = Infinity } = connection
  const isRepeated = closed?.reason === reason && now() - openSince < STABLE_MS
  connection.closed = { reason, times: isRepeated ? closed.times + 1 : 1 }
  connection.openSince = undefined
  return connection.closed.times
}

/** Logs a line once until the connection is open again: without a network every attempt would repeat it. */
export function logOnce({ instanceId, logged }: Connection, line: string, detail?: unknown): void {
  if (logged.has(line)) return
  logged.add(line)
  const print = detail instanceof Error ? console.error : console.log
  print(`[${instanceId}] ${line}`, ...(detail ? [detail] : []))
}
