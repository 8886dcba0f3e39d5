import { type Paced, restAfter, withPauses } from '../../../shared/pacing.ts'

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
