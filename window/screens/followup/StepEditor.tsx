import { Button, Textarea } from '@mantine/core'
import { type FormEvent, useState } from 'react'
import type { FollowUpStep } from '../../../shared/settings.ts'
import { useSetting } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { DurationGroup, DurationPart } from '../../ui/fields/index.ts'
import { FileField } from '../../ui/files/index.ts'
import type { Draft } from './actions.ts'
import classes from './FollowUp.module.css'

const parts = [
  { part: 'dias', unit: 'days', max: 45 },
  { part: 'horas', unit: 'hours', max: 23 },
  { part: 'minutos', unit: 'minutes', max: 59 },
] as const

interface Props {
  draft: Draft
  /** The step that gets what is written; without one it becomes a new step. */
  edited: FollowUpStep | undefined
  onChange: (changes: Partial<Draft>) => void
  onSave: () => Promise<unknown>
  onCancel: () => void
}

export function StepEditor({ draft: { prompt, tempo, picked }, edited, onChange, onSave, onCancel }: Props) {
  const translate = useTranslate()
  const isWritten = useSetting('MODEL_FOLLOWUP') !== 'texto-fixo'
  const [isSaving, setSaving] = useState(false)

  async function save(event: FormEvent) {
    event.preventDefault()
    setSaving(true)
    await onSave()
    setSaving(false)
  }

  return (
    // 90 minutes may be typed: they become an hour and a half.
    <form className={classes.editor} noValidate onSubmit={save}>
      <Textarea
        label={translate('followUpT.previaMsgPrompt')}
        description={translate(isWritten ? 'followUp.promptHelp' : 'followUp.fixedHelp')}
        placeholder={translate('followUpT.insiraOTextoDaMensagem')}
        autosize
        minRows={5}
        maxRows={12}
        value={prompt}
        onChange={event => onChange({ prompt: event.target.value })}
      />
      <div className={classes.details}>
        <DurationGroup label={translate('followUp.wait')} description={translate('followUp.waitHelp')}>
          {parts.map(({ part, unit, max }) => (
            <DurationPart
              key={part}
              unit={unit}
              max={max}
              value={Number(tempo[part])}
              onChange={typed => onChange({ tempo: { ...tempo, [part]: typed } })}
            />
          ))}
        </DurationGroup>
        <FileField
          label={translate('followUpT.midia')}
          invitation={translate('followUpT.selecionarArquivo')}
          value={picked?.name ?? edited?.midia}
          onPick={file => onChange({ picked: file })}
        />
      </div>
      <div className={classes.buttons}>
        {edited && (
          <Button variant="default" onClick={onCancel}>
            {translate('followUpT.cancelarEdicao')}
          </Button>
        )}
        <Button type="submit" loading={isSaving}>
          {translate('followUpT.salvar')}
        </Button>
      </div>
    </form>
  )
}
