import type { CampaignRecord } from '../../../shared/campaigns.ts'

/** What a campaign waits for. */
export type Wait =
  | 'switch'
  | 'phone'
  | 'hour'
  | 'connection'
  | 'limit'
  | 'turn'
  | 'moment'
  /** WhatsApp has banned the account, or refused many: the owner has it go on. */
  | 'ban'
  | 'refusals'
  /** The account writes to few new customers a day, since WhatsApp has limited it lately. */
  | 'caution'

interface Situation {
  /** Whether the owner lets campaigns run at all. */
  isOn: boolean
  isConnected: boolean
  /** The number of the connected phone. */
  phone?: string
  /** WhatsApp keeps the account from writing to new customers. */
  isLimited: boolean
  isBehindAnother: boolean
  now: number
}

/** Why nothing goes out at this moment, the owner's own reasons first; nothing for a campaign that is sent or done. */
export function waitOf(campaign: CampaignRecord, situation: Situation): Wait | undefined {
  const { status, dataHoraInicio, telefone, motivoPausa, esperaAte = 0 } = campaign
  if (status === 'pausado') return motivoPausa && (motivoPausa === 'banimento' ? 'ban' : 'refusals')
  if (status === 'concluido') return undefined
  if (!situation.isOn) return 'switch'
  if (telefone && situation.phone && telefone !== situation.phone) return 'phone'
  if (Date.parse(dataHoraInicio) > situation.now) return 'hour'
  if (!situation.isConnected) return 'connection'
  if (situation.isLimited) return 'limit'
  if (status === 'em execução') return undefined
  if (situation.isBehindAnother) return 'turn'
  return esperaAte > situation.now ? 'caution' : 'moment'
}
