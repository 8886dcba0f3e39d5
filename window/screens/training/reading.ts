import { channels } from '../../../shared/channels.ts'
import {
  changeForm,
  editInForm,
  endForm,
  type FormKind,
  isUnsaved,
  useDashboard,
  writtenIn,
} from '../../dashboard/index.ts'
import { translate, translateTold } from '../../i18n/index.ts'
import { call, on, send } from '../../shell.ts'
import type { PickedFile } from '../../ui/files/index.ts'
import { toast } from '../../ui/toast.ts'

interface Training {
  file?: PickedFile
  text: string
  /** How much of the file is read, from 0 to 1, while that goes on. */
  share?: number
}

export const trainingForm: FormKind<Training> = { label: 'app.treinamentoia', empty: { text: '' } }

/** Has the assistant of the account on display read a file. */
export async function readFile(file: PickedFile): Promise<void> {
  const { selectedInstance: instanceId } = useDashboard.getState()
  if (!(await editInForm(trainingForm, { file, text: '', share: 0 }))) return
  // What comes after the owner has dropped the file, or chosen another one, is too late.
  const isAwaited = () => writtenIn(trainingForm, instanceId).file === file
  const change = (changes: Partial<Training>) => isAwaited() && changeForm(trainingForm, changes, instanceId)
  const stopListening = on('training-progress', (path, share) => path === file.path && change({ share }))
  try {
    const text = await call('ler-arquivo-treinamento', file.path, instanceId)
    change({ text, share: undefined })
  } catch (error) {
    console.error('Erro ao ler o arquivo:', error)
    if (!isAwaited()) return
    endForm(trainingForm, instanceId)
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
    await call('iniciar-treinamento-ia', instanceId, writtenIn(trainingForm, instanceId).text)
    endForm(trainingForm, instanceId)
    toast.success(translate('treinamentoT.sucesso'))
    send(channels.LOAD_SETTINGS, instanceId)
  } catch (error) {
    toast.error([translate('training.failed'), translateTold((error as Error).message)])
  }
}
