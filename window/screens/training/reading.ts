import { create } from 'zustand'
import { channels } from '../../../shared/channels.ts'
import { isUnsaved, useDashboard } from '../../dashboard/index.ts'
import { translate, translateTold } from '../../i18n/index.ts'
import { call, on, send } from '../../shell.ts'
import type { PickedFile } from '../../ui/files/index.ts'
import { toast } from '../../ui/toast.ts'

interface Training {
  fileName: string
  text: string
  /** How much of the file is read, from 0 to 1, while that goes on. */
  share: number | undefined
}

const nothing: Training = { fileName: '', text: '', share: undefined }

/** Stays while the owner looks at other screens and accounts. */
export const useTraining = create<Training>(() => nothing)

let latest = 0

/** Drops the text; what is still being read comes too late. */
export function clearTraining(): void {
  latest++
  useTraining.setState(nothing)
}

/** Has the assistant of the account on display read a file. */
export async function readFile({ path, name }: PickedFile): Promise<void> {
  clearTraining()
  const reading = latest
  const change = (changes: Partial<Training>) => reading === latest && useTraining.setState(changes)
  change({ fileName: name, share: 0 })
  const stopListening = on('training-progress', (file, share) => file === path && change({ share }))
  try {
    const text = await call('ler-arquivo-treinamento', path, useDashboard.getState().selectedInstance)
    change({ text, share: undefined })
  } catch (error) {
    console.error('Erro ao ler o arquivo:', error)
    if (reading !== latest) return
    clearTraining()
    toast.error([translate('training.unreadable'), translateTold((error as Error).message)])
  } finally {
    stopListening()
  }
}

/** Puts the text behind the saved instructions of the saved engine; edited ones would replace it when they are saved. */
export async function train(): Promise<void> {
  const dashboard = useDashboard.getState()
  if (isUnsaved(dashboard)) return toast.warning(translate('training.unsaved'))
  const instanceId = dashboard.selectedInstance
  try {
    await call('iniciar-treinamento-ia', instanceId, useTraining.getState().text)
    toast.success(translate('treinamentoT.sucesso'))
    send(channels.LOAD_SETTINGS, instanceId)
  } catch (error) {
    toast.error([translate('training.failed'), translateTold((error as Error).message)])
  }
}
