import { Title } from '@mantine/core'
import { useState } from 'react'
import type { FollowUpStep } from '../../../shared/settings.ts'
import { useDashboard, useSetting } from '../../dashboard/index.ts'
import { useTranslate } from '../../i18n/index.ts'
import { SettingNumber } from '../../ui/fields/index.ts'
import { type Draft, saveFollowUpStep } from './actions.ts'
import classes from './FollowUp.module.css'
import { StepEditor } from './StepEditor.tsx'
import { Steps } from './Steps.tsx'
import { isSameStep, noWait } from './steps.ts'

const nothing: Draft = { prompt: '', tempo: noWait }

/** When a customer counts as silent, and what he gets from then on. */
export function Messages() {
  const translate = useTranslate()
  const instanceId = useDashboard(state => state.selectedInstance)
  const steps = useSetting('TABEL_FOLLOW_UP')
  const [draft, setDraft] = useState(nothing)
  const [editing, setEditing] = useState<{ instanceId: string; id: FollowUpStep['id'] }>()
  // A step that is gone or another account's is edited no more; what was typed stays.
  const edited = editing?.instanceId === instanceId ? steps.find(({ id }) => isSameStep(id, editing.id)) : undefined

  function edit({ id, prompt, tempo = noWait, midia }: FollowUpStep) {
    setEditing({ instanceId, id })
    setDraft({ prompt, tempo, picked: midia ? undefined : draft.picked })
  }

  function end() {
    setEditing(undefined)
    setDraft(nothing)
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
      <StepEditor
        draft={draft}
        edited={edited}
        onChange={changes => setDraft({ ...draft, ...changes })}
        onSave={async () => (await saveFollowUpStep(draft, edited)) && end()}
        onCancel={end}
      />
    </section>
  )
}
