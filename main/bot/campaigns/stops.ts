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

/** So many refusals in a row are meant for the account, whatever WhatsApp says. */
const MOST_REFUSALS = 5

/** Where the last numbers were refused for no fault of their own, they get the campaign when it goes on. */
export function stopAfterRefusals(instanceId: string, id: number): void {
  const { numerosDisparado = [], numerosRecusados = [] } = getCampanhaById(instanceId, id) ?? {}
  const latest = numerosDisparado.slice(-MOST_REFUSALS)
  if (latest.length < MOST_REFUSALS || !latest.every(number => numerosRecusados.includes(number))) return
  const without = (numbers: string[]) => numbers.filter(number => !latest.includes(number))
  const takenBack = { numerosDisparado: without(numerosDisparado), numerosRecusados: without(numerosRecusados) }
  updateCampanha(instanceId, id, () => takenBack, { soon: true })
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
