import * as v from 'valibot'
import { DAY_MS, HOUR_MS } from '../../../shared/units.ts'
import { getStrangersFilePath, listFile } from '../../storage/index.ts'
import { limitOf, phoneOf } from '../../whatsapp/notices.ts'

// Nobody outside knows how many strangers WhatsApp lets an account write to. Whoever goes on as before after a lock runs into
// the next one, and at last into a ban. All times are in milliseconds since 1970.

const hour = v.object({
  phone: v.string(),
  /** When the hour began. */
  at: v.number(),
  /** How many strangers got a campaign in it. */
  reached: v.number(),
})
const lock = v.object({ phone: v.string(), at: v.number(), until: v.number() })
type Hour = v.InferOutput<typeof hour>
type Lock = v.InferOutput<typeof lock>

const past = listFile(getStrangersFilePath, item => (v.is(v.union([hour, lock]), item) ? item : undefined))

const QUIET_MS = 7 * DAY_MS
/** Some locks hold for a week. */
const KEPT_MS = 3 * QUIET_MS

const isLock = (entry: Hour | Lock): entry is Lock => 'until' in entry

/** What the account's phone has met with. */
function pastOf(instanceId: string): { hours: Hour[]; locks: Lock[] } {
  const phone = phoneOf(instanceId)
  const own = past.read(instanceId).filter(entry => entry.phone === phone)
  return { hours: own.filter(entry => !isLock(entry)) as Hour[], locks: own.filter(isLock) }
}

function remember(instanceId: string, entry: Omit<Hour, 'phone'> | Omit<Lock, 'phone'>): void {
  const phone = phoneOf(instanceId)
  if (!phone) return
  const isOld = ({ at }: Hour | Lock) => Date.now() - at > KEPT_MS
  const isSame = (other: Hour | Lock) =>
    !isLock(other) && !('until' in entry) && other.at === entry.at && other.phone === phone
  const others = past.read(instanceId).filter(other => !isOld(other) && !isSame(other))
  past.write(instanceId, [...others, { phone, ...entry }], { soon: true })
}

export function strangerReached(instanceId: string): void {
  const at = Math.floor(Date.now() / HOUR_MS) * HOUR_MS
  const { reached = 0 } = pastOf(instanceId).hours.find(hour => hour.at === at) ?? {}
  remember(instanceId, { at, reached: reached + 1 })
}

/** Remembers the lock that holds now. */
export function learnLock(instanceId: string): void {
  const limit = limitOf(instanceId)
  const now = Date.now()
  if (!limit || pastOf(instanceId).locks.some(({ until }) => now < until)) return
  remember(instanceId, { at: now, until: limit.until ?? now + DAY_MS })
}

const LEAST_A_DAY = 5
const CAREFUL_SHARE = 0.8

/** How many strangers a day the account had better write to: fewer than before its last locks, until a week was quiet. */
function mostADay({ hours, locks }: ReturnType<typeof pastOf>, now: number): number {
  const recent = locks.filter(({ until }) => now < until + QUIET_MS)
  const reached = recent.map(({ at }) => sumOf(hours.filter(hour => hour.at > at - DAY_MS && hour.at <= at)))
  return recent.length > 0 ? Math.max(LEAST_A_DAY, Math.floor(Math.min(...reached) * CAREFUL_SHARE)) : Infinity
}

const sumOf = (hours: Hour[]): number => hours.reduce((sum, { reached }) => sum + reached, 0)

/** What holds campaigns to strangers up after a lock: how many a day there may be, and when the next one may. */
export interface Caution {
  porDia: number
  esperaAte: number
}

/** Nothing where the next stranger may be written to now. */
export function cautionOf(instanceId: string): Caution | undefined {
  const now = Date.now()
  const own = pastOf(instanceId)
  const porDia = mostADay(own, now)
  const endOf = ({ at }: Hour) => at + HOUR_MS + DAY_MS
  const lately = own.hours.filter(hour => now < endOf(hour)).sort((one, other) => one.at - other.at)
  if (sumOf(lately) < porDia) return undefined
  const last = lately.find((_, place) => sumOf(lately.slice(place + 1)) < porDia)!
  return { porDia, esperaAte: endOf(last) }
}
