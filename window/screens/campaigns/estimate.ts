import { type CampaignRecord, carefulRest, FIXED_PAUSE_SECONDS, stagedPauses } from '../../../shared/campaigns.ts'

type Pace = Pick<CampaignRecord, 'modoConservador' | 'intervaloMensagens' | 'pausaAposMensagens'>

/** The typing that each customer sees first. */
const TYPING_SECONDS = 2

const middle = (min: number, max: number): number => (min + max) / 2

/** How many seconds a campaign takes to reach so many numbers, as a rule. A pause also follows the last one. */
export function estimateCampaignDuration(pace: Pace, count: number): number {
  if (count === 0) return 0
  const [rest, pauses] = pace.modoConservador
    ? [carefulRest, carefulPauses(count)]
    : [rangeOf(pace.intervaloMensagens), Math.floor(count / pace.pausaAposMensagens) * FIXED_PAUSE_SECONDS]
  return count * TYPING_SECONDS + (count - 1) * middle(rest.min, rest.max) + pauses
}

const rangeOf = (interval: Pace['intervaloMensagens']) =>
  typeof interval === 'number' ? { min: interval, max: interval } : interval

function carefulPauses(count: number): number {
  let seconds = 0
  let left = count
  for (let stage = 0; ; stage++) {
    const { apos, pausaMin, pausaMax } = stagedPauses[stage % stagedPauses.length]!
    left -= apos
    if (left < 0) return seconds
    seconds += middle(pausaMin, pausaMax)
  }
}
