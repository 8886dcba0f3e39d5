import { Text } from '@mantine/core'
import { useDeferredValue, useMemo } from 'react'
import { useTranslate } from '../../i18n/index.ts'
import { helpBelow, NumberField, SwitchField } from '../../ui/fields/index.ts'
import classes from './campaigns.module.css'
import { durationAsRead, estimateCampaignDuration } from './estimate.ts'
import { type CampaignForm, campaignFrom } from './form.ts'

interface Props {
  form: CampaignForm
  onChange: (changes: Partial<CampaignForm>) => void
}

/** How fast a campaign is sent, and how long that takes. */
export function Pace({ form, onChange }: Props) {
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
          inputWrapperOrder={helpBelow}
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
          inputWrapperOrder={helpBelow}
          min={1}
          max={100}
          disabled={isCareful}
          value={pausa}
          onChange={typed => onChange({ pausa: typed })}
        />
      </div>
      <Estimate form={form} />
    </>
  )
}

function Estimate({ form: latest }: Pick<Props, 'form'>) {
  const translate = useTranslate()
  // It may lag behind while somebody types.
  const form = useDeferredValue(latest)
  const { numeros, modoConservador, intervalo, pausa } = form
  // biome-ignore lint/correctness/useExhaustiveDependencies: nothing else of the form counts, and thousands of numbers do
  const seconds = useMemo(
    () => estimateCampaignDuration(campaignFrom(form)),
    [numeros, modoConservador, intervalo, pausa],
  )
  return (
    <div className={classes.estimate} role="status">
      <Text fw={600}>{translate('campaigns.estimate')}</Text>
      {seconds > 0 ? (
        <Text>{durationAsRead(seconds)}</Text>
      ) : (
        <Text c="dimmed">{translate('campaigns.noEstimate')}</Text>
      )}
    </div>
  )
}
