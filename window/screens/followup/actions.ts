import type { FollowUpStep } from '../../../shared/settings.ts'
import { changeSettings, currentSettings, useDashboard } from '../../dashboard/index.ts'
import { call } from '../../shell.ts'
import type { PickedFile } from '../../ui/files/index.ts'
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
  if (!prompt.trim()) return refuse('Por favor, escreva um prompt.')
  if (Object.values(wait).every(part => part === '00')) return refuse('Por favor, adicione um tempo maior que 0.')
  if (picked && !(await copy(picked, selectedInstance))) return refuse('Erro ao processar o arquivo.')
  const midia = picked?.name ?? edited?.midia ?? ''
  changeSettings(({ TABEL_FOLLOW_UP: steps }) => {
    const step = { id: edited?.id ?? nextFollowUpStepId(steps), tempo: wait, prompt, midia }
    return { TABEL_FOLLOW_UP: withStep(steps, step) }
  }, selectedInstance)
  toast.success(`Follow Up ${edited ? 'editado' : 'adicionado'} com sucesso!`)
  return true
}

const copy = ({ path, name }: PickedFile, instanceId: string): Promise<string | null> =>
  call('copiar-arquivo-followUp', path, name, instanceId).catch(() => null)

/** Removes a step from the table, and its file from the computer's folder unless another step sends it too. */
export function removeStep({ id, midia }: FollowUpStep): void {
  const remaining = currentSettings().TABEL_FOLLOW_UP.filter(step => !isSameStep(step.id, id))
  changeSettings({ TABEL_FOLLOW_UP: remaining })
  toast.success('Follow Up excluído com sucesso!')
  if (midia && !remaining.some(step => step.midia === midia)) void deleteFile(midia)
}

async function deleteFile(name: string): Promise<void> {
  try {
    const isDeleted = await call('excluir-arquivo-followUp', name, useDashboard.getState().selectedInstance)
    if (!isDeleted) toast.error('Erro ao excluir o arquivo do sistema.')
  } catch (error) {
    console.error('Erro ao processar a exclusão do arquivo:', error)
    toast.error('Erro ao processar a exclusão do arquivo.')
  }
}
