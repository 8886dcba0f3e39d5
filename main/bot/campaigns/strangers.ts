import * as v from 'valibot'
import type { CampaignRecord } from '../../../shared/campaigns.ts'
import { chatIdOf } from '../../../shared/phone-numbers.ts'
import { DAY_MS, HOUR_MS } from '../../../shared/units.ts'
import { getStrangersFilePath, listFile } from '../../storage/index.ts'
import { limitOf, phoneOf } from '../../whatsapp/status.ts'
import { silentSince } from '../chat/index.ts'
import { nextHourOf, numbersLeft } from './due.ts'

// Nobody outside knows how many strangers WhatsApp lets an account write to. Whoever goes on as before after a lock runs into
// the next one, and at last into one that never ends. All times are in milliseconds since 1970.

/** A stranger got a campaign. */
const message = v.object({ phone: v.string(), at: v.number() })
const lock = v.object({
  ...message.entries,
  until: v.number(),
  /** How many strangers got a campaign in the day before. */
  reached: v.number(),
})
type Message = v.InferOutput<typeof message>
type Lock = v.InferOutput<typeof lock>

const past = listFile(getStrangersFilePath, item => (v.is(v.union([lock, message]), item) ? item : undefined))

/** One lock may be bad luck: after a quiet week the owner's pace counts again. */
const QUIET_MS = 7 * DAY_MS
/** A second one shows what the account bears. */
const LONG_QUIET_MS = 90 * DAY_MS

const isLock = (entry: Message | Lock): entry is Lock => 'until' in entry

/** What the account's phone has met with: the locks that may still count, and the day's messages, oldest first. */
function pastOf(instanceId: string): { locks: Lock[]; messages: Message[] } {
  const phone = phoneOf(instanceId)
  const own = past.read(instanceId).filter(entry => entry.phone === phone && !isOver(entry))
  return { locks: own.filter(isLock), messages: own.filter(entry => !isLock(entry)) }
}

const isOver = (entry: Message | Lock): boolean =>
  Date.now() >= (isLock(entry) ? entry.until + LONG_QUIET_MS : entry.at + DAY_MS)

function remember(instanceId: string, entry: Omit<Message, 'phone'> | Omit<Lock, 'phone'>, replaced?: Lock): void {
  const phone = phoneOf(instanceId)
  if (!phone) return
  const others = past.read(instanceId).filter(other => other !== replaced && !isOver(other))
  past.write(instanceId, [...others, { phone, ...entry }], { soon: true })
}

/** Who has not written since the start counts as one: nobody knows it better. */
export const isStranger = (instanceId: string, number: string): boolean =>
  !silentSince({ instanceId, chatId: chatIdOf(number) })

export const strangerReached = (instanceId: string): void => remember(instanceId, { at: Date.now() })

/** Remembers the lock that holds now. */
export function learnLock(instanceId: string): void {
  const limit = limitOf(instanceId)
  const now = Date.now()
  const { locks, messages } = pastOf(instanceId)
  if (!limit || locks.some(({ until }) => now < until)) return
  const until = limit.until ?? now + DAY_MS
  const last = locks.at(-1)
  // Where it has let nobody through since, it is the same one, which has become longer.
  if (last && messages.length === 0) remember(instanceId, { ...last, until }, last)
  else remember(instanceId, { at: now, until, reached: messages.length })
}

const LEAST_A_DAY = 5
const CAREFUL_SHARE = 0.8

/** How many strangers a day the account had better write to: fewer than before its last locks. Nothing where none counts. */
export function mostADay(instanceId: string): number | undefined {
  const { locks } = pastOf(instanceId)
  const quiet = locks.length > 1 ? LONG_QUIET_MS : QUIET_MS
  const recent = locks.filter(({ until }) => Date.now() < until + quiet)
  if (recent.length === 0) return undefined
  return Math.max(LEAST_A_DAY, Math.floor(Math.min(...recent.map(({ reached }) => reached)) * CAREFUL_SHARE))
}

/** Until when no stranger may be written to; nothing where the next one may be now. */
export function strangersWaitUntil(instanceId: string): number | undefined {
  const { locks, messages } = pastOf(instanceId)
  // After a restart WhatsApp does not say anew that a lock still holds.
  const lock = locks.find(({ until }) => Date.now() < until)
  const before = messages.at(-(mostADay(instanceId) ?? Infinity))
  return lock?.until ?? (before && before.at + DAY_MS)
}

/** A campaign that may go on within this time only takes a pause. */
const SOON_MS = HOUR_MS

/** When a campaign goes on that may write to nobody who is left; nothing where it may, or may soon. */
export function putOffUntil(instanceId: string, campaign: CampaignRecord): number | undefined {
  const until = (strangersWaitUntil(instanceId) ?? 0) - SOON_MS
  if (until <= Date.now()) return undefined
  const mayGoOn =
    !limitOf(instanceId) && numbersLeft(instanceId, campaign).some(number => !isStranger(instanceId, number))
  return mayGoOn ? undefined : nextHourOf(campaign, until)
}
