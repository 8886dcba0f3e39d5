/** What the page sends over its WebSocket, as JSON. */
export interface PageFrame {
  channel: string
  payload: unknown[]
  /** The number of a call, whose answer brings it back; a one-way message has none. */
  call?: number
}

/** What the main process sends over it: a notice, or the answer to a call. */
export type ShellFrame = { channel: string; payload: unknown[] } | { call: number; answer?: unknown; error?: string }

/** With this code a browser closes the connection of a page that goes, by being closed or loaded anew. */
export const GOING_AWAY = 1001
