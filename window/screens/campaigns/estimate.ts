import type { CampaignRecord } from '../../../shared/campaigns.ts'
import { stagedPauses } from '../../../shared/pacing.ts'

/** What counts for each message of a careful campaign, and for each pause of any other, in seconds. */
const CAREFUL_MESSAGE = 30
const FIXED_PAUSE = 60

type Paced = Pick<CampaignRecord, 'numeros' | 'modoConservador' | 'pausaAposMensagens'> & { intervaloMensagens: number }

/** How many seconds it takes, as a rule, to send a campaign. */
export function estimateCampaignDuration(campaign: Paced): number {
  const { numeros, modoConservador, intervaloMensagens, pausaAposMensagens } = campaign
  const count = numeros.length
  if (modoConservador) return count * CAREFUL_MESSAGE + stagedPausesWithin(count)
  return count * intervaloMensagens + Math.floor(count / pausaAposMensagens) * FIXED_PAUSE
}

/** The pauses behind further messages do not count. */
const MOST_MESSAGES = 10_100

function stagedPausesWithin(count: number): number {
  let seconds = 0
  let left = Math.min(count, MOST_MESSAGES)
  for (let stage = 0; ; stage++) {
    const { apos, pausaMin, pausaMax } = stagedPauses[stage % stagedPauses.length]!
    if (left < apos) return seconds
    left -= apos
    seconds += (pausaMin + pausaMax) / 2
  }
}

/** "1h 32min 30s". What is zero is left out, unless all is. */
export function durationAsRead(seconds: number): string {
  const minutes = Math.floor(seconds / 60)
  const parts = [`${Math.floor(minutes / 60)}h`, `${minutes % 60}min`, `${seconds % 60}s`]
  return parts.filter(part => Number.parseInt(part, 10) > 0).join(' ') || '0s'
}
