import { type CampaignRecord, pendingNumbers } from './campaigns.ts'
import { type Paced, restAfter, withPauses } from './pacing.ts'

/** The typing that each customer sees first. */
const TYPING_MS = 2000

const middle = (min: number, max: number): number => (min + max) / 2

/** How many milliseconds a campaign takes, as a rule, to reach so many more numbers and rest. */
export function estimateCampaignDuration(campaign: Paced, count: number): number {
  let duration = 0
  let paced = withPauses(campaign)
  for (let left = count; left > 0; left--) {
    const { counters, milliseconds } = restAfter(paced, left === 1, middle)
    paced = { ...paced, ...counters }
    duration += TYPING_MS + milliseconds
  }
  return duration
}

export interface Outlook {
  /** When the campaign will begin or go on, in milliseconds since 1970. */
  at: number
  /** The campaign that it waits for until then: an account sends them one after another. */
  after?: CampaignRecord
}

/** What one of an account's campaigns has to expect, as far as its owner lets all of them go out. */
export function outlookOf(campaign: CampaignRecord, all: readonly CampaignRecord[], now: number): Outlook {
  const startOf = ({ dataHoraInicio }: CampaignRecord) => Math.max(now, Date.parse(dataHoraInicio) || 0)
  const endOf = (at: number, one: CampaignRecord) => at + estimateCampaignDuration(one, pendingNumbers(one).length)
  const running = all.find(({ status }) => status === 'em execução')
  let waiting = all.filter(({ status = 'em aguardo' }) => status === 'em aguardo')
  let after = running
  let at = running ? endOf(now, running) : now
  while (waiting.includes(campaign)) {
    const next =
      waiting.find(one => startOf(one) <= at) ?? waiting.toSorted((one, other) => startOf(one) - startOf(other))[0]
    const isDelayed = startOf(campaign) < at
    if (!next || next === campaign) return isDelayed ? { at, after } : { at: startOf(campaign) }
    at = endOf(Math.max(at, startOf(next)), next)
    after = next
    waiting = waiting.filter(one => one !== next)
  }
  return { at: now }
}
