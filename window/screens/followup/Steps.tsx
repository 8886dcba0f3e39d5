/*
 * Lists the steps in their stored order, below a first line that tells how long the silence lasts
 * before them. The list keeps no state: the pencil hands its step to onEdit, and the cross calls
 * removeStep, which changes the settings from which the parent reads the steps again. Long texts
 * and file names are cut for display only.
 */
import { ActionIcon, Text } from '@mantine/core'
import { IconFileText, IconPencil, IconX } from '@tabler/icons-react'
import { minutesToFunnel } from '../../../shared/followups.ts'
import type { FollowUpStep } from '../../../shared/settings.ts'
import { useSetting } from '../../dashboard/index.ts'
import { formatDuration, useTranslate } from '../../i18n/index.ts'
import { removeStep } from './actions.ts'
import classes from './FollowUp.module.css'

interface Props {
  /**
   * The position in this array gives the number in the names of the buttons, index + 1, so the
   * first step has "Editar 1" and "Excluir 1".
   */
  steps: FollowUpStep[]
  /**
   * Has to be the very object from `steps`, because the current line is found with ===. A copy
   * with the same id would not be marked.
   */
  edited: FollowUpStep | undefined
  onEdit: (step: FollowUpStep) => void
}

/** The messages as a silent customer gets them, one after another. */
export function Steps({ steps, edited, onEdit }: Props) {
  const translate = useTranslate()
  // Shows what minutesToFunnel makes of the setting, not the raw value.
  const silence = formatDuration({ minute: minutesToFunnel(useSetting('TEMPO_INATIVIDADE_FOLLOW_UP')) })
  return (
    <ol className={classes.steps} aria-label={translate('followUpT.mensagensNativas')}>
      <li className={classes.silent}>{translate('followUp.silence', { time: silence })}</li>
      {steps.map((step, index) => (
        <li key={step.id} className={classes.step} aria-current={step === edited || undefined}>
          <div>
            <span className={classes.wait}>{waitOf(step, translate)}</span>
            <div className={classes.message}>
              <p>{shortened(step.prompt, 100)}</p>
              {step.midia && (
                <p className={classes.file}>
                  <IconFileText size={18} aria-hidden />
                  {shortened(step.midia, 20)}
                </p>
              )}
            </div>
          </div>
          <ActionIcon
            variant="subtle"
            color="gray"
            aria-label={`${translate('resumoConversaT.editar')} ${index + 1}`}
            onClick={() => onEdit(step)}
          >
            <IconPencil size={18} />
          </ActionIcon>
          <ActionIcon
            variant="subtle"
            color="gray"
            aria-label={`${translate('resumoConversaT.excluir')} ${index + 1}`}
            onClick={() => removeStep(step)}
          >
            <IconX size={18} />
          </ActionIcon>
        </li>
      ))}
      {steps.length === 0 && (
        <li>
          <Text c="dark.1">{translate('followUp.noSteps')}</Text>
        </li>
      )}
    </ol>
  )
}

/** Settings that were written elsewhere may hold a step without a time. */
function waitOf({ tempo }: FollowUpStep, translate: ReturnType<typeof useTranslate>): string {
  // Reading `dias` of a missing time would throw and take the list down with it. Stored parts are
  // text, so '00', '01' and '30' become 0, 1 and 30 before they are formatted.
  if (!tempo) return '-'
  const time = formatDuration({ day: Number(tempo.dias), hour: Number(tempo.horas), minute: Number(tempo.minutos) })
  return translate('followUp.later', { time })
}

/**
 * The dots come on top of the limit: with a length of 20, a name of 25 characters is shown as 23,
 * and one of exactly 20 stays whole.
 */
const shortened = (text: string, length: number): string =>
  text.length > length ? `${text.slice(0, length)}...` : text
