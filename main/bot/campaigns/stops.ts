import type { CampaignRecord } from '../../../shared/campaigns.ts'
import type { Closing } from '../../../shared/whatsapp.ts'
import { lastClosing, limitOf } from '../../whatsapp/status.ts'
import { lineOf } from '../chat/index.ts'
import { forgetRefusals } from '../sending/index.ts'
import { campaigns, getCampanhaById, showCampaigns, updateCampanha } from './store.ts'

/** What would go on by itself waits for its owner. */
function stopAll(instanceId: string, motivoPausa: CampaignRecord['motivoPausa']): void {
  const goesOn = ({ status = 'em aguardo' }: CampaignRecord) => status === 'em aguardo' || status === 'em execução'
  const stopped = campaigns.read(instanceId).filter(goesOn)
  for (const { id } of stopped)
    updateCampanha(instanceId, id, () => ({ status: 'pausado', motivoPausa }), { soon: true })
  if (stopped.length > 0) console.warn(`⛔ [CAMPANHA] As campanhas de ${instanceId} esperam pelo dono (${motivoPausa})`)
  showCampaigns(instanceId)
}

const seen = new WeakSet<Closing>()

/** Whoever goes straight on after a ban gets a longer one. */
export function stopAfterBan(instanceId: string): void {
  const closing = lastClosing(instanceId)
  if (!closing || seen.has(closing) || !['suspended', 'banned'].includes(closing.reason)) return
  stopAll(instanceId, 'banimento')
  seen.add(closing)
}

/** The numbers that were refused last were not refused for themselves: they get the campaign when it goes on. */
export function stopAfterRefusals(instanceId: string, id: number, refused: string[]): void {
  const without = (numbers: string[] = []) => numbers.filter(number => !refused.includes(number))
  const takeBack = ({ numerosDisparado, numerosRecusados }: CampaignRecord) => ({
    numerosDisparado: without(numerosDisparado),
    numerosRecusados: without(numerosRecusados),
  })
  updateCampanha(instanceId, id, takeBack, { soon: true })
  stopAll(instanceId, 'recusas')
}

/** Its owner has a campaign go on. False while WhatsApp keeps the account from it. */
export function goOn(instanceId: string, id: number): boolean {
  const isKeptFrom = limitOf(instanceId) || !lineOf(instanceId).session
  if (isKeptFrom || getCampanhaById(instanceId, id)?.status !== 'pausado') return false
  forgetRefusals(instanceId)
  const isStored = updateCampanha(instanceId, id, () => ({ status: 'em aguardo', motivoPausa: undefined }))
  showCampaigns(instanceId)
  return isStored
}
