import { type CampaignRecord, pendingNumbers } from '../../../shared/campaigns.ts'
import { blockedBy } from '../../../shared/phone-numbers.ts'
import { settings } from '../../state.ts'

/** The pending numbers without those that want no campaigns. */
export function numbersLeft(instanceId: string, campaign: CampaignRecord): string[] {
  const isBlocked = blockedBy(settings.get(instanceId)?.BLACKLIST_DISPARO_INTELIGENTE)
  return pendingNumbers(campaign).filter(number => !isBlocked(number))
}

/** A campaign without a start that can be read may begin at once. */
export const isEarly = ({ dataHoraInicio }: CampaignRecord, now: Date): boolean => now < new Date(dataHoraInicio)

export function verificarSeCampanhaDeveExecutar(campaign: CampaignRecord, now: Date): boolean {
  const isWaiting = (campaign.status || 'em aguardo') === 'em aguardo'
  const isHeldUp = now.getTime() < (campaign.esperaAte ?? 0)
  return isWaiting && !isEarly(campaign, now) && !isHeldUp && pendingNumbers(campaign).length > 0
}

/** The first time from then on at the hour at which its owner had a campaign begin: customers sleep at others. */
export function nextHourOf({ dataHoraInicio }: CampaignRecord, from: number): number {
  const start = new Date(dataHoraInicio)
  if (Number.isNaN(start.getTime())) return from
  const next = new Date(from)
  next.setHours(start.getHours(), start.getMinutes(), 0, 0)
  if (next.getTime() < from) next.setDate(next.getDate() + 1)
  return next.getTime()
}
