/*
 * Shows the time of inactivity, the list of steps and the editor, and ties the last two together.
 * The steps come from the setting TABEL_FOLLOW_UP, the id of the one being edited from the form.
 * Matching them gives `edited`, which the list marks and the editor saves into.
 */
import { Title } from '@mantine/core'
import { useRef } from 'react'
import type { FollowUpStep } from '../../../shared/settings.ts'
import { useForm, useSetting } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { SettingNumber } from '../../ui/fields/index.ts'
import { editStep, stepForm } from './actions.ts'
import classes from './FollowUp.module.css'
import { StepEditor } from './StepEditor.tsx'
import { Steps } from './Steps.tsx'
import { isSameStep } from './steps.ts'

/** When a customer counts as silent, and what he gets from then on. */
export function Messages() {
  const translate = useTranslate()
  const steps = useSetting('TABEL_FOLLOW_UP')
  // The id is undefined while a new step is written, and then no step of the list is matched.
  const { id: editedId } = useForm(stepForm)
  const message = useRef<HTMLTextAreaElement>(null)
  // A step that is gone is edited no more; what was typed stays.
  const edited = steps.find(({ id }) => editedId !== undefined && isSameStep(id, editedId))
  // The text field gets the focus only if editStep resolves to true.
  async function edit(step: FollowUpStep) {
    if (await editStep(step)) message.current?.focus()
  }
  return (
    <section className={classes.panel}>
      <Title order={2} size="h4">
        {translate('followUpT.mensagensNativas')}
      </Title>
      <SettingNumber
        setting="TEMPO_INATIVIDADE_FOLLOW_UP"
        label={translate('followUpT.tempoInatividadeGatilho')}
        placeholder={translate('followUpT.placeholderTInatividade')}
        min={10}
        max={200}
      />
      <Steps steps={steps} edited={edited} onEdit={edit} />
      <StepEditor edited={edited} messageRef={message} />
    </section>
  )
}
