import { Button, Progress, Text, Title } from '@mantine/core'
import type { FormEvent, Ref } from 'react'
import { type CampaignRecord, campaignFileEndings } from '../../../shared/campaigns.ts'
import { changeForm, endForm } from '../../dashboard/index.ts'
import { formatNumber, useTranslate } from '../../i18n/index.ts'
import { DayField, LongText, Segments, TimeField, timeOf } from '../../ui/fields/index.ts'
import { FileField } from '../../ui/files/index.ts'
import { type Checked, confirmCampaign, submitCampaign, useSubmission } from './actions.ts'
import classes from './campaigns.module.css'
import { type CampaignForm, campaignForm } from './form.ts'
import { NumberEntry } from './NumberEntry.tsx'
import { Pace } from './Pace.tsx'

interface Props {
  form: CampaignForm
  /** The campaign that gets what is written; without one it becomes a new one. */
  edited: CampaignRecord | undefined
  messageRef: Ref<HTMLTextAreaElement>
}

const texts = {
  'texto-fixo': { label: 'campaigns.message', example: 'campaigns.messageExample' },
  ia: { label: 'campaigns.base', example: 'campaigns.baseExample' },
} as const

const onChange = (changes: Partial<CampaignForm>) => changeForm(campaignForm, changes)

/** Takes a campaign in the order in which one thinks of it: what, to whom, when and how fast. */
export function CampaignEditor({ form, edited, messageRef }: Props) {
  const translate = useTranslate()
  const submission = useSubmission()
  const isSubmitting = submission !== undefined

  async function submit(event: FormEvent) {
    event.preventDefault()
    if (await confirmCampaign(form)) await submitCampaign(form, edited)
  }

  return (
    // 5000 seconds may be typed.
    <form className={classes.panel} noValidate onSubmit={submit}>
      <Title order={2} size="h4">
        {translate(edited ? 'campaigns.edited' : 'campaigns.new')}
      </Title>
      <fieldset className={classes.fields} disabled={isSubmitting}>
        <Segments
          label={translate('campaigns.kind')}
          value={form.tipo}
          options={[
            { value: 'texto-fixo', label: translate('followUpT.textoFixo') },
            { value: 'ia', label: translate('campaigns.written') },
          ]}
          onChoose={tipo => onChange({ tipo: tipo as CampaignForm['tipo'] })}
        />
        <LongText
          label={translate(texts[form.tipo].label)}
          placeholder={translate(texts[form.tipo].example)}
          ref={messageRef}
          lines={4}
          mostLines={12}
          value={form.mensagem}
          onChange={event => onChange({ mensagem: event.target.value })}
        />
        <FileField
          label={translate('campaigns.file')}
          invitation={translate('treinamentoT.botaoSelecionar')}
          value={form.picked?.name ?? (edited && form.midia && (edited.nomeMidia ?? form.midia)) ?? undefined}
          filters={[{ name: translate('campaigns.fileKinds'), extensions: campaignFileEndings }]}
          onPick={picked => onChange({ picked })}
          onRemove={() => onChange({ picked: undefined, midia: null })}
        />
        <NumberEntry numeros={form.numeros} imported={form.imported} onChange={onChange} />
        <div className={classes.start}>
          <DayField label={translate('campaigns.day')} value={form.dia} onChange={dia => onChange({ dia })} />
          <TimeField
            aria-label={translate('campaigns.hour')}
            value={form.hora}
            read={timeOf}
            onChange={hora => onChange({ hora })}
          />
        </div>
        <Pace form={form} onChange={onChange} />
      </fieldset>
      {submission && submission.total > 0 && <LookUp {...submission} />}
      <div className={classes.buttons}>
        {edited && !isSubmitting && (
          <Button variant="default" onClick={() => endForm(campaignForm)}>
            {translate('followUpT.cancelarEdicao')}
          </Button>
        )}
        <Button type="submit" loading={isSubmitting}>
          {translate(edited ? 'campaigns.update' : 'campaigns.add')}
        </Button>
      </div>
    </form>
  )
}

function LookUp({ done, total }: Checked) {
  const translate = useTranslate()
  return (
    <div className={classes.lookUp} role="status">
      <Text>{translate('campaigns.checked', { done: formatNumber(done), total: formatNumber(total) })}</Text>
      <Progress value={(100 * done) / total} aria-hidden />
      <Text size="sm" c="dimmed">
        {translate('campaigns.checking')}
      </Text>
    </div>
  )
}
