import { type CampaignRecord, type Outcome, pendingNumbers } from '../../../shared/campaigns.ts'
import { told } from '../../../shared/told.ts'
import { addCampanha, deleteCampanha, showCampaigns, updateCampanha } from './store.ts'

// The owner's changes in the window, which hears whether the disk has taken them.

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

/**
 * The page may not know yet how far the campaign has come. One that is over goes on where it has got new numbers; one
 * that runs is over when its run is.
 */
export const edit = (instanceId: string, edited: CampaignRecord): Outcome =>
  outcomeOf(instanceId, () =>
    updateCampanha(instanceId, edited.id, current => {
      const { numerosDisparado, totalEnviadas, cicloAtual, mensagensNoCiclo } = current
      const campaign = { ...edited, numerosDisparado, totalEnviadas, cicloAtual, mensagensNoCiclo }
      const isOver = pendingNumbers(campaign).length === 0 && current.status !== 'em execução'
      const left = current.status === 'concluido' ? 'em aguardo' : current.status
      return { ...campaign, status: isOver ? 'concluido' : left }
    }),
  )

/** Has a paused campaign go on. */
export const goOn = (instanceId: string, id: number): Outcome =>
  outcomeOf(instanceId, () =>
    updateCampanha(instanceId, id, ({ status }) => ({ status: status === 'pausado' ? 'em aguardo' : status })),
  )
