import type { CampaignRecord } from '../../../shared/campaigns.ts'
import { type ConnectionPhase, useConnection, useDashboard } from '../../dashboard/index.ts'
import { formatMoment, useTranslate } from '../../i18n/index.ts'
import classes from './campaigns.module.css'
import { estimateCampaignDuration } from './estimate.ts'
import { type Wait, waitOf } from './waiting.ts'

interface Props {
  campaign: CampaignRecord
  /** How many numbers it has yet to reach. */
  left: number
  isAnotherRunning: boolean
}

/** Whether campaigns are sent, whatever the owner has switched since he last saved. */
export const useSavedSwitch = (): boolean =>
  useDashboard(({ drafts, selectedInstance }) => Boolean(drafts.get(selectedInstance)?.saved.DISPARO_INTELIGENTE_ATIVO))

/** When a campaign began or begins, what holds it up, and when it will be done. */
export function Timing({ campaign, left, isAnotherRunning }: Props) {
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
    isAnotherRunning,
    now,
  })
  const end = () => formatMoment(Math.max(now, start) + estimateCampaignDuration(campaign, left))
  return (
    <p className={classes.timing}>
      {start > 0 && <span>{translate('campaigns.start', { time: formatMoment(start) })}</span>}
      {wait && wait !== 'hour' && (
        <span data-wait={wait}>{translate(textOf(wait, phase, until), { until: formatMoment(until) })}</span>
      )}
      {left > 0 && isUnderWay(campaign, wait) && <span>{translate('campaigns.end', { time: end() })}</span>}
    </p>
  )
}

const isUnderWay = ({ status }: CampaignRecord, wait?: Wait): boolean =>
  wait ? wait === 'hour' || wait === 'moment' : status === 'em execução'

function textOf(wait: Exclude<Wait, 'hour'>, phase: ConnectionPhase, until?: number) {
  if (wait === 'connection' && phase === 'suspended') return 'connection.suspended'
  return wait === 'limit' && until ? 'campaigns.limitUntil' : (`campaigns.${wait}` as const)
}
