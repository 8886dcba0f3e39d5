import type { UserFacingSocketConfig } from 'baileys'
import { HOUR_MS } from '../../../shared/units.ts'
import { now } from '../../clock.ts'
import { LatestMap } from '../../latest-map.ts'

type Logger = NonNullable<UserFacingSocketConfig['logger']>

const ignore = () => {}
const QUIET_MS = HOUR_MS

/** When the log was last told of each kind of complaint: some come thousands of times. */
const lastTold = new LatestMap<string, number>()

/** Says what the client complains about, and nothing of the messages and keys that come with it. */
const told = (print: 'warn' | 'error') => (details: unknown, words?: string) => {
  const complaint = words ?? String(details)
  const kind = complaint.replace(/\d+/g, '')
  if (now() - (lastTold.get(kind) ?? -Infinity) < QUIET_MS) return
  lastTold.set(kind, now())
  const error = Object.values(details ?? {}).find(value => value instanceof Error)
  console[print](`📡 Biblioteca do WhatsApp: ${complaint}${error ? ` (${error.message})` : ''}`)
}

/** What the protocol client writes its log to. */
export const clientLogger: Logger = {
  level: 'warn',
  child: () => clientLogger,
  trace: ignore,
  debug: ignore,
  info: ignore,
  warn: told('warn'),
  error: told('error'),
}
