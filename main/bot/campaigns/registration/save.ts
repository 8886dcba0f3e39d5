import { outlookOf } from '../../../../shared/estimate.ts'
import { sendIPCToFrontend } from '../../../shell/index.ts'
import { settings } from '../../../state.ts'
import { dayAsRead } from '../../util/index.ts'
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
  if (after) return texts.savedAfter(moment(instanceId, at), beginOf(after.mensagem.replace(/\s+/g, ' ')))
  const isHeldUp = at > Math.max(now, Date.parse(campaign.dataHoraInicio))
  return isHeldUp ? texts.savedLimited(moment(instanceId, at)) : texts.saved(moment(instanceId, at))
}

/** As the computer's clock shows it. */
function moment(instanceId: string, milliseconds: number): string {
  const [day, hour] = new Date(milliseconds).toLocaleString('sv').split(' ') as [string, string]
  return `${dayAsRead(instanceId, day)}, ${hour.slice(0, 5)}`
}
