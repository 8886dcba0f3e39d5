import { type CampaignRecord, pendingNumbers } from '../../../shared/campaigns.ts'

/** A campaign without a start that can be read may begin at once. */
export const isEarly = ({ dataHoraInicio }: CampaignRecord, now: Date): boolean => now < new Date(dataHoraInicio)

export function verificarSeCampanhaDeveExecutar(campaign: CampaignRecord, now: Date): boolean {
  const isWaiting = (campaign.status || 'em aguardo') === 'em aguardo'
  const isHeldUp = now.getTime() < (campaign.esperaAte ?? 0)
  return isWaiting && !isEarly(campaign, now) && !isHeldUp && pendingNumbers(campaign).length > 0
}
