import type { FollowUpStep } from '../../../shared/settings.ts'
import { changeSettings, editInForm, endForm, type FormKind, useDashboard } from '../../dashboard/index.ts'
import { translate } from '../../i18n/index.ts'
import { call } from '../../shell.ts'
import { fileNameIn, type PickedFile } from '../../ui/files/index.ts'
import { toast } from '../../ui/toast.ts'
import { isSameStep, nextFollowUpStepId, noWait, storedWait, type Wait, withStep } from './steps.ts'

/** A step as the owner writes it. */
interface WrittenStep {
  /** The step of the table that he edits. */
  id?: FollowUpStep['id']
  prompt: string
  tempo: Wait
  /** The file that it has already. */
  midia: string
  picked?: PickedFile
}

export const stepForm: FormKind<WrittenStep> = {
  label: 'app.followup',
  empty: { prompt: '', tempo: noWait, midia: '' },
}

export const editStep = ({ id, prompt, tempo = noWait, midia }: FollowUpStep): Promise<boolean> =>
  editInForm(stepForm, { id, prompt, tempo, midia })

/** Puts what is written into the table, in the place of the step that was edited or as a new one. */
export async function saveStep({ prompt, tempo, midia, picked }: WrittenStep, edited?: FollowUpStep): Promise<void> {
  const { selectedInstance } = useDashboard.getState()
  const wait = storedWait(tempo)
  if (!prompt.trim()) return toast.error(translate('followUp.noText'))
  if (Object.values(wait).every(part => part === '00')) return toast.error(translate('followUp.noWait'))
  const copied = picked && (await copy(picked, selectedInstance))
  if (copied === null) return toast.error(translate('followUp.notCopied'))
  // The file of a step that was removed meanwhile goes with it.
  const file = copied ? fileNameIn(copied) : edited ? midia : ''
  changeSettings(({ TABEL_FOLLOW_UP: steps }) => {
    const step = { id: edited?.id ?? nextFollowUpStepId(steps), tempo: wait, prompt, midia: file }
    return { TABEL_FOLLOW_UP: withStep(steps, step) }
  }, selectedInstance)
  endForm(stepForm, selectedInstance)
  toast.success(translate(edited ? 'followUp.edited' : 'followUp.added'))
}

const copy = ({ path, name }: PickedFile, instanceId: string): Promise<string | null> =>
  call('copiar-arquivo-followUp', path, name, instanceId).catch(() => null)

/** Removes a step from the table. Its file stays until that is saved. */
export function removeStep({ id }: FollowUpStep): void {
  changeSettings(({ TABEL_FOLLOW_UP: steps }) => ({ TABEL_FOLLOW_UP: steps.filter(step => !isSameStep(step.id, id)) }))
  toast.success(translate('followUp.removed'))
}
