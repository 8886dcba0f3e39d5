/*
 * Holds the form in which a step is written: its text, its waiting time and a file if there is
 * one. What is typed goes through changeForm into stepForm and is read back with useForm; only the
 * flag for a running save is local. Submitting hands all of it, with the edited step, to saveStep,
 * which checks it and changes the settings.
 */
import { Button } from '@mantine/core'
import { type FormEvent, type Ref, useState } from 'react'
import type { FollowUpStep } from '../../../shared/settings.ts'
import { changeForm, endForm, useForm, useSetting } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { DurationGroup, DurationPart, helpBelow, LongText } from '../../ui/fields/index.ts'
import { FileField } from '../../ui/files/index.ts'
import { saveStep, stepForm } from './actions.ts'
import classes from './FollowUp.module.css'

/**
 * Together the limits make 45 days, 23 hours and 59 minutes, which is also the most that
 * storedWait keeps, so the two have to change together.
 */
const parts = [
  { part: 'dias', unit: 'days', max: 45 },
  { part: 'horas', unit: 'hours', max: 23 },
  { part: 'minutos', unit: 'minutes', max: 59 },
] as const

interface Props {
  /** The step that gets what is written; without one it becomes a new step. */
  edited: FollowUpStep | undefined
  /**
   * Lets Messages focus the text field once an edit has begun.
   */
  messageRef: Ref<HTMLTextAreaElement>
}

export function StepEditor({ edited, messageRef }: Props) {
  const translate = useTranslate()
  const step = useForm(stepForm)
  const { prompt, tempo, midia, picked } = step
  // Any mode but the fixed text counts as written by a model, and brings the help for prompts.
  const isWritten = useSetting('MODEL_FOLLOWUP') !== 'texto-fixo'
  const [isSaving, setSaving] = useState(false)

  // Without preventDefault the browser would submit the form itself. When saveStep refuses the
  // input it shows a message and leaves the form filled, so the button becomes usable again after
  // a refusal as after a success.
  async function save(event: FormEvent) {
    event.preventDefault()
    setSaving(true)
    await saveStep(step, edited)
    setSaving(false)
  }

  // The file field shows a newly picked name first, and the stored one only while a step is
  // edited, just as saveStep drops `midia` without such a step. Removing clears both.
  return (
    // 90 minutes may be typed: they become an hour and a half.
    <form className={classes.editor} noValidate onSubmit={save}>
      <LongText
        ref={messageRef}
        label={translate('followUpT.previaMsgPrompt')}
        description={isWritten && translate('followUp.promptHelp')}
        inputWrapperOrder={helpBelow}
        placeholder={translate('followUpT.insiraOTextoDaMensagem')}
        lines={5}
        mostLines={12}
        value={prompt}
        onChange={event => changeForm(stepForm, { prompt: event.target.value })}
      />
      <div className={classes.details}>
        <DurationGroup label={translate('followUp.wait')}>
          {parts.map(({ part, unit, max }) => (
            <DurationPart
              key={part}
              unit={unit}
              max={max}
              value={Number(tempo[part])}
              onChange={typed => changeForm(stepForm, { tempo: { ...tempo, [part]: typed } })}
            />
          ))}
        </DurationGroup>
        <FileField
          label={translate('followUpT.midia')}
          invitation={translate('followUpT.selecionarArquivo')}
          value={picked?.name ?? (edited && midia)}
          onPick={file => changeForm(stepForm, { picked: file })}
          onRemove={() => changeForm(stepForm, { picked: undefined, midia: '' })}
        />
      </div>
      <div className={classes.buttons}>
        {edited && (
          <Button variant="default" onClick={() => endForm(stepForm)}>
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
