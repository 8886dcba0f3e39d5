import { outlookOf } from '../../../../shared/estimate.ts'
import { sendIPCToFrontend } from '../../../shell/index.ts'
import { settings } from '../../../state.ts'
import { addCampanha, getCampanhaById, showCampaigns, shownCampaigns } from '../store.ts'
import type { CampaignDraft } from './draft.ts'
import { beginOf, type Texts } from './texts/index.ts'

/** Stores a campaign, and gives what its owner is told. */
export function save({ tamanho: _size, ...campaign }: CampaignDraft, texts: Texts): string {
  const { instanceId } = campaign
  const id = Date.now()
  if (!addCampanha(instanceId, { id, ...campaign })) return texts.notSaved
  console.log(`📣 [CAMPANHA] ${id} foi cadastrada pelo WhatsApp`)
  sendIPCToFrontend('ADD_CAMPANHA_reply', { success: true, campanha: getCampanhaById(instanceId, id) })
  showCampaigns(instanceId)
  return settings.get(instanceId)!.DISPARO_INTELIGENTE_ATIVO ? expectation(instanceId, id, texts) : texts.savedButOff
}

/** When a campaign will begin, and what it waits for. */
function expectation(instanceId: string, id: number, texts: Texts): string {
  const all = shownCampaigns(instanceId)
  const campaign = all.find(campaign => campaign.id === id)!
  const now = Date.now()
  const { at, after } = outlookOf(campaign, all, now)
  if (after) return texts.savedAfter(moment(at), beginOf(after.mensagem.replace(/\s+/g, ' ')))
  const isHeldUp = at > Math.max(now, Date.parse(campaign.dataHoraInicio))
  return isHeldUp ? texts.savedLimited(moment(at)) : texts.saved(moment(at))
}

const moment = (milliseconds: number): string =>
  new Date(milliseconds).toLocaleString('pt-BR', { dateStyle: 'short', timeStyle: 'short' })
