import type { FollowUpStep } from '../../../shared/settings.ts'
import { changeSettings, useDashboard } from '../../dashboard/index.ts'
import { translate } from '../../i18n/index.ts'
import { call } from '../../shell.ts'
import { fileNameIn, type PickedFile } from '../../ui/files/index.ts'
import { refuse, toast } from '../../ui/toast.ts'
import { isSameStep, nextFollowUpStepId, storedWait, type Wait, withStep } from './steps.ts'

/** What the owner has written into the editor. */
export interface Draft {
  prompt: string
  tempo: Wait
  picked?: PickedFile
}

/** Whether the step is in the table now. */
export async function saveFollowUpStep({ prompt, tempo, picked }: Draft, edited?: FollowUpStep): Promise<boolean> {
  const { selectedInstance } = useDashboard.getState()
  const wait = storedWait(tempo)
  if (!prompt.trim()) return refuse(translate('followUp.noText'))
  if (Object.values(wait).every(part => part === '00')) return refuse(translate('followUp.noWait'))
  const copied = picked && (await copy(picked, selectedInstance))
  if (copied === null) return refuse(translate('followUp.notCopied'))
  const midia = copied ? fileNameIn(copied) : (edited?.midia ?? '')
  changeSettings(({ TABEL_FOLLOW_UP: steps }) => {
    const step = { id: edited?.id ?? nextFollowUpStepId(steps), tempo: wait, prompt, midia }
    return { TABEL_FOLLOW_UP: withStep(steps, step) }
  }, selectedInstance)
  toast.success(translate(edited ? 'followUp.edited' : 'followUp.added'))
  return true
}

const copy = ({ path, name }: PickedFile, instanceId: string): Promise<string | null> =>
  call('copiar-arquivo-followUp', path, name, instanceId).catch(() => null)

/** Removes a step from the table. Its file stays until that is saved. */
export function removeStep({ id }: FollowUpStep): void {
  changeSettings(({ TABEL_FOLLOW_UP: steps }) => ({ TABEL_FOLLOW_UP: steps.filter(step => !isSameStep(step.id, id)) }))
  toast.success(translate('followUp.removed'))
}
