import { type CampaignRecord, pendingNumbers } from '../../../shared/campaigns.ts'
import { told } from '../../../shared/told.ts'
import { onCall, onMessage } from '../../shell/index.ts'
import { accountsOf } from '../numbers/index.ts'
import {
  addCampanha,
  deleteCampanha,
  fromPhone,
  getCampanhaById,
  showCampaigns,
  shownCampaigns,
  updateCampanha,
} from './store.ts'
import { putOffUntil } from './strangers.ts'

/** The owner's look at the campaigns, and what he does with them. */
export function campaignChannels(): void {
  onMessage('LOAD_CAMPANHAS', (page, instanceId) => {
    page.send('LOAD_CAMPANHAS_reply', shownCampaigns(instanceId), instanceId)
  })
  onMessage('ADD_CAMPANHA', (page, { instanceId, campanha }) => {
    const outcome = outcomeOf(instanceId, () => addCampanha(instanceId, campanha))
    page.send('ADD_CAMPANHA_reply', outcome)
  })
  onMessage('UPDATE_CAMPANHA', (page, { instanceId, campanha }) => {
    const outcome = outcomeOf(instanceId, () => edit(instanceId, campanha))
    page.send('UPDATE_CAMPANHA_reply', outcome)
  })
  onMessage('DELETE_CAMPANHA', (page, { instanceId, campanhaId }) => {
    const outcome = outcomeOf(instanceId, () => deleteCampanha(instanceId, campanhaId))
    page.send('DELETE_CAMPANHA_reply', outcome)
  })
  onMessage('GET_CAMPANHA_BY_ID', (page, { instanceId, campanhaId }) => {
    page.send('GET_CAMPANHA_BY_ID_reply', { success: true, campanha: getCampanhaById(instanceId, campanhaId) ?? null })
  })
  onCall('continue-campaign', async (_page, { instanceId, campanhaId }) => {
    const { goOn } = await import('./stops.ts')
    return goOn(instanceId, campanhaId)
  })
  onCall('check-whatsapp-numbers', (page, { instanceId, numbers }) =>
    accountsOf(instanceId, numbers, (done, total) => page.send('numbers-checked', { instanceId, done, total })),
  )
}

function outcomeOf(instanceId: string, change: () => boolean): { success: boolean; error?: string } {
  try {
    if (!change()) return { success: false, error: told.campaignsNotStored }
    showCampaigns(instanceId)
    return { success: true }
  } catch (error) {
    return { success: false, error: (error as Error).message }
  }
}

/** Stores what the owner has edited. How far the campaign has come, the page may not know yet. */
const edit = (instanceId: string, edited: CampaignRecord): boolean =>
  updateCampanha(instanceId, edited.id, current => {
    const { numerosDisparado, numerosRecusados, totalEnviadas, cicloAtual, mensagensNoCiclo, status } = current
    const progress = { numerosDisparado, numerosRecusados, totalEnviadas, cicloAtual, mensagensNoCiclo, status }
    const campaign = { ...edited, ...progress, ...fromPhone(instanceId) }
    const changes = { ...campaign, esperaAte: putOffUntil(instanceId, campaign) }
    const isThrough = pendingNumbers(changes).length === 0
    if (isThrough && status === 'em aguardo') return { ...changes, status: 'concluido' }
    if (!isThrough && status === 'concluido') return { ...changes, status: 'em aguardo' }
    return changes
  })
