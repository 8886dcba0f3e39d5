import { sendIPCToFrontend } from '../../../shell/index.ts'
import { settings } from '../../../state.ts'
import { addCampanha, getCampanhaById, showCampaigns } from '../store.ts'
import type { CampaignDraft } from './draft.ts'
import type { Texts } from './texts/index.ts'

/** Stores a campaign, and gives what its owner is told. */
export function save({ tamanho: _size, ...campaign }: CampaignDraft, texts: Texts): string {
  const { instanceId } = campaign
  const id = Date.now()
  if (!addCampanha(instanceId, { id, ...campaign })) return texts.notSaved
  console.log(`📣 [CAMPANHA] ${id} foi cadastrada pelo WhatsApp`)
  sendIPCToFrontend('ADD_CAMPANHA_reply', { success: true, campanha: getCampanhaById(instanceId, id) })
  showCampaigns(instanceId)
  return settings.get(instanceId)!.DISPARO_INTELIGENTE_ATIVO ? texts.saved : texts.savedButOff
}
