import { outlookOf } from '../../../../shared/estimate.ts'
import { sendIPCToFrontend } from '../../../shell/index.ts'
import { settings } from '../../../state.ts'
import { limitOf } from '../../../whatsapp/notices.ts'
import { addCampanha, campaigns, getCampanhaById, showCampaigns } from '../store.ts'
import { cautionOf } from '../strangers.ts'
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
  const all = campaigns.read(instanceId)
  const { at, after } = outlookOf(all.find(campaign => campaign.id === id)!, all, Date.now())
  const heldUp = limitOf(instanceId)?.until ?? cautionOf(instanceId)?.esperaAte ?? 0
  if (heldUp > at) return texts.savedLimited(moment(heldUp))
  return after ? texts.savedAfter(moment(at), beginOf(after.mensagem.replace(/\s+/g, ' '))) : texts.saved(moment(at))
}

const moment = (milliseconds: number): string =>
  new Date(milliseconds).toLocaleString('pt-BR', { dateStyle: 'short', timeStyle: 'short' })
