import type { ConnectionNews } from './channels.ts'
import type { InstanceSettings } from './settings.ts'

/** What comes with the page, so that it is drawn once. */
export interface PageRecord {
  /** The settings of the first account, which the page shows first. */
  settings: InstanceSettings
  instances: string[]
  connections: ConnectionNews[]
  /** The application goes on when the page is closed. */
  outlivesPage: boolean
}

/** The element of the page that holds it. */
export const PAGE_RECORD = 'page-record'

/** What the page sends over its WebSocket, as JSON. */
export interface PageFrame {
  channel: string
  payload: unknown[]
  /** The number of a call, whose answer brings it back; a one-way message has none. */
  call?: number
}

/** What the main process sends over it: a notice, or the answer to a call. */
export type ShellFrame = { channel: string; payload: unknown[] } | { call: number; answer?: unknown; error?: string }

/** The code with which a browser closes the connection of a page that is closed or loaded anew. */
export const GOING_AWAY = 1001
