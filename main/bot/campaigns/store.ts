import { type CampaignRecord, isCampaign } from '../../../shared/campaigns.ts'
import { withPauses } from '../../../shared/pacing.ts'
import { sendIPCToFrontend } from '../../shell/index.ts'
import { getCampanhasFilePath, listFile, type Writing } from '../../storage/index.ts'

/** The campaigns of each account, oldest first. */
export const campaigns = listFile(getCampanhasFilePath, item => (isCampaign(item) ? withoutOldPath(item) : undefined))

/** Earlier versions stored the whole path of the file as well. */
function withoutOldPath(campaign: CampaignRecord & { caminhoMidia?: unknown }): CampaignRecord {
  const { caminhoMidia: _old, ...current } = campaign
  return 'caminhoMidia' in campaign ? current : campaign
}

export const getCampanhaById = (instanceId: string, id: number): CampaignRecord | undefined =>
  campaigns.read(instanceId).find(campaign => campaign.id === id)

/** False where the disk does not take it. */
export const addCampanha = (instanceId: string, campaign: CampaignRecord): boolean =>
  campaigns.write(instanceId, [...campaigns.read(instanceId), withPauses(campaign)])

/** Changes a campaign as it stands now. False where there is none, or the disk does not take it. */
export function updateCampanha(
  instanceId: string,
  id: number,
  changesTo: (campaign: CampaignRecord) => Partial<CampaignRecord>,
  manner?: Writing,
): boolean {
  const campaign = getCampanhaById(instanceId, id)
  if (!campaign) return false
  const changed = { ...campaign, ...withPauses(changesTo(campaign)) }
  const all = campaigns.read(instanceId)
  return campaigns.write(
    instanceId,
    all.map(other => (other === campaign ? changed : other)),
    manner,
  )
}

export function deleteCampanha(instanceId: string, id: number): boolean {
  const others = campaigns.read(instanceId).filter(campaign => campaign.id !== id)
  return campaigns.write(instanceId, others)
}

/** Shows an open window how the account's campaigns stand. */
export const showCampaigns = (instanceId: string): void =>
  sendIPCToFrontend('LOAD_CAMPANHAS_reply', campaigns.read(instanceId), instanceId)
