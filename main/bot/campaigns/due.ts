import { type CampaignRecord, pendingNumbers } from '../../../shared/campaigns.ts'

/** A campaign without a start that can be read may begin at once. */
export function verificarSeCampanhaDeveExecutar(campaign: CampaignRecord, now: Date): boolean {
  const isEarly = now < new Date(campaign.dataHoraInicio)
  return !isEarly && (campaign.status || 'em aguardo') === 'em aguardo' && pendingNumbers(campaign).length > 0
}
