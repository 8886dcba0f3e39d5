import { type CampaignRecord, type Outcome, pendingNumbers } from '../../../shared/campaigns.ts'
import { told } from '../../../shared/told.ts'
import { addCampanha, deleteCampanha, fromPhone, showCampaigns, updateCampanha } from './store.ts'
import { putOffUntil } from './strangers.ts'

// What the owner does with his campaigns in the window, which hears whether the disk has it.

function outcomeOf(instanceId: string, change: () => boolean): Outcome {
  try {
    if (!change()) return { success: false, error: told.campaignsNotStored }
    showCampaigns(instanceId)
    return { success: true }
  } catch (error) {
    return { success: false, error: (error as Error).message }
  }
}

export const add = (instanceId: string, campaign: CampaignRecord): Outcome =>
  outcomeOf(instanceId, () => addCampanha(instanceId, campaign))

export const remove = (instanceId: string, id: number): Outcome =>
  outcomeOf(instanceId, () => deleteCampanha(instanceId, id))

/** How far the campaign has come, the page may not know yet. */
export const edit = (instanceId: string, edited: CampaignRecord): Outcome =>
  outcomeOf(instanceId, () =>
    updateCampanha(instanceId, edited.id, current => {
      const { numerosDisparado, numerosRecusados, totalEnviadas, cicloAtual, mensagensNoCiclo } = current
      const progress = { numerosDisparado, numerosRecusados, totalEnviadas, cicloAtual, mensagensNoCiclo }
      const campaign = { ...edited, ...progress, ...fromPhone(instanceId) }
      const left = current.status === 'concluido' ? 'em aguardo' : current.status
      const status = pendingNumbers(campaign).length > 0 ? left : 'concluido'
      return { ...campaign, status, esperaAte: putOffUntil(instanceId, campaign) }
    }),
  )
