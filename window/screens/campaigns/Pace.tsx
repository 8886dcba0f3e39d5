import { Text } from '@mantine/core'
import { useDeferredValue, useMemo } from 'react'
import { estimateCampaignDuration } from '../../../shared/estimate.ts'
import { MINUTE_MS } from '../../../shared/units.ts'
import { formatDuration, formatMoment, useTranslate } from '../../i18n/index.ts'
import { NumberField, SwitchField } from '../../ui/fields/index.ts'
import classes from './campaigns.module.css'
import { type CampaignForm, campaignFrom } from './form.ts'

interface Props {
  form: CampaignForm
  porDia: number | undefined
  onChange: (changes: Partial<CampaignForm>) => void
}

/** How fast a campaign is sent, and when it is through at that. */
export function Pace({ form, porDia, onChange }: Props) {
  const translate = useTranslate()
  const { modoConservador: isCareful, intervalo, pausa } = form
  return (
    <>
      <SwitchField
        label={translate('campaigns.careful')}
        description={translate(isCareful ? 'campaigns.carefulOn' : 'campaigns.carefulOff')}
        value={isCareful}
        onChange={modoConservador => onChange({ modoConservador })}
      />
      <div className={classes.pace}>
        <NumberField
          label={translate('campaigns.interval')}
          description={translate(isCareful ? 'campaigns.intervalCareful' : 'campaigns.intervalHelp')}
          placeholder="30"
          min={1}
          max={3600}
          disabled={isCareful}
          value={intervalo}
          onChange={typed => onChange({ intervalo: typed })}
        />
        <NumberField
          label={translate('campaigns.pause')}
          description={translate(isCareful ? 'campaigns.pauseCareful' : 'campaigns.pauseHelp')}
          placeholder="10"
          min={1}
          max={100}
          disabled={isCareful}
          value={pausa}
          onChange={typed => onChange({ pausa: typed })}
        />
      </div>
      <Estimate form={form} porDia={porDia} />
    </>
  )
}

function Estimate({ form: latest, porDia }: Omit<Props, 'onChange'>) {
  const translate = useTranslate()
  // It may lag behind while somebody types.
  const form = useDeferredValue(latest)
  const { numeros, modoConservador, intervalo, pausa } = form
  // biome-ignore lint/correctness/useExhaustiveDependencies: nothing else of the form counts, and thousands of numbers do
  const [count, duration] = useMemo(() => {
    const campaign = { ...campaignFrom(form), porDia }
    const count = campaign.numeros.length
    return [count, estimateCampaignDuration(campaign, count)]
  }, [numeros, modoConservador, intervalo, pausa, porDia])
  const minutes = Math.ceil(duration / MINUTE_MS)
  const time = formatDuration({
    day: Math.floor(minutes / 60 / 24),
    hour: Math.floor(minutes / 60) % 24,
    minute: minutes % 60,
  })
  const start = Date.parse(`${form.dia}T${form.hora}`)
  return (
    <div className={classes.estimate} role="status">
      <Text fw={600}>{translate('campaigns.estimate')}</Text>
      {duration > 0 ? (
        <Text>
          {time}
          {start > 0 &&
            ` · ${translate('campaigns.end', { time: formatMoment(Math.max(Date.now(), start) + duration) })}`}
        </Text>
      ) : (
        <Text c="dimmed">{translate('campaigns.noEstimate')}</Text>
      )}
      {porDia && count > porDia && <Text size="sm">{translate('campaigns.slow', { count: porDia })}</Text>}
    </div>
  )
}
