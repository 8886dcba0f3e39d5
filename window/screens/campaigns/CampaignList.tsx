import { ActionIcon, Button, Progress, Text } from '@mantine/core'
import { IconFileText, IconPencil, IconX } from '@tabler/icons-react'
import { memo, useState } from 'react'
import { type CampaignRecord, type CampaignStatus, pendingNumbers } from '../../../shared/campaigns.ts'
import { confirm } from '../../dialogs/system/index.ts'
import { formatMoment, formatNumber, type TextKey, useTranslate } from '../../i18n/index.ts'
import { continueCampaign, deleteCampaign, useSubmission } from './actions.ts'
import classes from './campaigns.module.css'

const badges: Record<CampaignStatus, TextKey> = {
  'em execução': 'campaigns.running',
  'em aguardo': 'campaigns.waiting',
  pausado: 'campaigns.paused',
  concluido: 'campaigns.finished',
}

interface Props {
  campaigns: readonly CampaignRecord[]
  edited: CampaignRecord | undefined
  onEdit: (campaign: CampaignRecord) => void
}

const nameOf = ({ mensagem, nomeMidia }: CampaignRecord) => mensagem || nomeMidia

/** How far each campaign is, the one that is sent now first. Thousands of numbers are not counted at every letter typed. */
export const CampaignList = memo(({ campaigns, edited, onEdit }: Props) => {
  const translate = useTranslate()
  const isSubmitting = useSubmission() !== undefined
  const [showsAll, setShowsAll] = useState(false)
  const sorted = campaigns.toSorted(inOrder)
  const shown = showsAll ? sorted : sorted.filter((campaign, index) => index < SHOWN_AT_FIRST || !isFinished(campaign))
  const deletion = translate('resumoConversaT.excluir')
  async function remove(campaign: CampaignRecord) {
    if (await confirm(translate('campaigns.deleteQuestion'), deletion)) await deleteCampaign(campaign)
  }
  if (campaigns.length === 0) return <Text c="dark.1">{translate('campaigns.none')}</Text>
  return (
    <>
      <ul className={classes.list} aria-label={translate('campaigns.heading')}>
        {shown.map(campaign => (
          <li key={campaign.id} aria-current={campaign === edited || undefined}>
            <Campaign campaign={campaign} />
            <div>
              {campaign.status === 'pausado' && (
                <Button
                  size="xs"
                  variant="default"
                  aria-label={`${translate('campaigns.goOn')} ${nameOf(campaign)}`}
                  onClick={() => continueCampaign(campaign)}
                >
                  {translate('campaigns.goOn')}
                </Button>
              )}
              <ActionIcon
                variant="subtle"
                color="gray"
                aria-label={`${translate('resumoConversaT.editar')} ${nameOf(campaign)}`}
                disabled={isSubmitting}
                onClick={() => onEdit(campaign)}
              >
                <IconPencil size={18} />
              </ActionIcon>
              <ActionIcon
                variant="subtle"
                color="gray"
                aria-label={`${deletion} ${nameOf(campaign)}`}
                onClick={() => remove(campaign)}
              >
                <IconX size={18} />
              </ActionIcon>
            </div>
          </li>
        ))}
      </ul>
      {shown.length < sorted.length && (
        <Button className={classes.others} variant="default" onClick={() => setShowsAll(true)}>
          {translate('campaigns.showAll', { count: formatNumber(sorted.length) })}
        </Button>
      )}
    </>
  )
})

/** A year's finished campaigns do not stand between the owner and the next one. */
const SHOWN_AT_FIRST = 5
const isFinished = ({ status }: CampaignRecord): boolean => status === 'concluido'

const order = ['em execução', 'em aguardo', 'pausado', 'concluido']
const rankOf = ({ status = 'em aguardo' }: CampaignRecord): number => order.indexOf(status)
/** Of those that are over, the latest first. */
const inOrder = (one: CampaignRecord, other: CampaignRecord): number =>
  rankOf(one) - rankOf(other) || (isFinished(one) ? other.id - one.id : 0)

function Campaign({ campaign }: { campaign: CampaignRecord }) {
  const { status = 'em aguardo', mensagem, midia, nomeMidia = midia, numeros, dataHoraInicio } = campaign
  const total = new Set(numeros).size
  const done = total - pendingNumbers(campaign).length
  const start = Date.parse(dataHoraInicio)
  const translate = useTranslate()
  return (
    <div className={classes.campaign}>
      <p className={classes.state}>
        <span className={classes.badge} data-status={status}>
          {translate(badges[status] ?? badges['em aguardo'])}
        </span>
        <span>{translate('campaigns.progress', { done: formatNumber(done), total: formatNumber(total) })}</span>
      </p>
      <Progress value={total && (100 * done) / total} color={status === 'concluido' ? 'gray' : undefined} aria-hidden />
      <p className={classes.message}>{mensagem}</p>
      {midia && (
        <p className={classes.file}>
          <IconFileText size={18} aria-hidden />
          {nomeMidia}
        </p>
      )}
      <p className={classes.kind}>
        {translate(campaign.tipo === 'ia' ? 'campaigns.written' : 'followUpT.textoFixo')} ·{' '}
        {paceOf(campaign, translate)}
      </p>
      {start > 0 && <p className={classes.kind}>{translate('campaigns.start', { time: formatMoment(start) })}</p>}
    </div>
  )
}

function paceOf(campaign: CampaignRecord, translate: ReturnType<typeof useTranslate>): string {
  const { modoConservador, intervaloMensagens, pausaAposMensagens } = campaign
  if (modoConservador || typeof intervaloMensagens === 'object') return translate('campaigns.careful')
  return translate('campaigns.pace', { interval: intervaloMensagens, count: pausaAposMensagens })
}
