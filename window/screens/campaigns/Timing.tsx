import type { CampaignRecord } from '../../../shared/campaigns.ts'
import { estimateCampaignDuration, type Outlook } from '../../../shared/estimate.ts'
import { type ConnectionPhase, useConnection, useSavedSettings } from '../../dashboard/index.ts'
import { formatMoment, useTranslate } from '../../i18n/index.ts'
import classes from './campaigns.module.css'
import { type Wait, waitOf } from './waiting.ts'

interface Props {
  campaign: CampaignRecord
  /** How many numbers it has yet to reach. */
  left: number
  outlook: Outlook
}

/** Whether campaigns are sent, whatever the owner has switched since he last saved. */
export const useSavedSwitch = (): boolean => useSavedSettings(saved => saved.DISPARO_INTELIGENTE_ATIVO) === true

/** Enough of a campaign's message to know it by. */
const MOST_LETTERS = 30

/** When a campaign began or begins, what holds it up, and when it will be done. */
export function Timing({ campaign, left, outlook }: Props) {
  const translate = useTranslate()
  const { phase, phone, reason, until } = useConnection()
  const isOn = useSavedSwitch()
  const now = Date.now()
  const start = Date.parse(campaign.dataHoraInicio) || 0
  const wait = waitOf(campaign, {
    isOn,
    isConnected: phase === 'connected',
    phone,
    isLimited: reason === 'limited',
    isBehindAnother: outlook.after !== undefined,
    now,
  })
  const shown = wait === 'hour' ? outlook.after && 'turn' : wait
  const isSure = left > 0 && hasEnd(campaign, wait, until)
  const isSlow = isSure && (wait === 'caution' || left > (campaign.porDia ?? Infinity))
  const details = {
    until: formatMoment(wait === 'caution' ? campaign.esperaAte : until),
    time: formatMoment(outlook.at),
    message: outlook.after?.mensagem.slice(0, MOST_LETTERS) ?? '',
    count: campaign.porDia ?? 0,
  }
  const end = () => formatMoment(outlook.at + estimateCampaignDuration(campaign, left))
  return (
    <p className={classes.timing}>
      {start > 0 && <span>{translate('campaigns.start', { time: formatMoment(start) })}</span>}
      {shown && <span data-wait={shown}>{translate(textOf(shown, phase, until), details)}</span>}
      {isSlow && <span>{translate('campaigns.slow', details)}</span>}
      {isSure && <span>{translate('campaigns.end', { time: end() })}</span>}
    </p>
  )
}

/** Whether it goes out without its owner, and when is known. */
function hasEnd({ status }: CampaignRecord, wait?: Wait, until?: number): boolean {
  if (!wait) return status === 'em execução'
  return wait === 'limit' ? until !== undefined : ['hour', 'turn', 'caution', 'moment'].includes(wait)
}

function textOf(wait: Exclude<Wait, 'hour'>, phase: ConnectionPhase, until?: number) {
  if (wait === 'connection' && phase === 'suspended') return 'connection.suspended'
  return wait === 'limit' && until ? 'campaigns.limitUntil' : (`campaigns.${wait}` as const)
}
