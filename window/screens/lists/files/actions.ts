import { changeSettings, currentSettings, endForm, type FormKind, useDashboard } from '../../../dashboard/index.ts'
import { type TextKey, translate } from '../../../i18n/index.ts'
import { call } from '../../../shell.ts'
import { fileNameIn, type PickedFile } from '../../../ui/files/index.ts'
import { refuse, toast } from '../../../ui/toast.ts'
import { removeList } from '../editing.ts'
import { fileLists } from '../families.ts'
import { entriesOf, type FileEntry, withEntries, without } from './entries.ts'

/** An entry as the owner puts it together. */
interface NewEntry {
  picked?: PickedFile
  prompt: string
  message: string
}

export const fileForm: FormKind<NewEntry> = { label: 'app.listadearquivos', empty: { prompt: '', message: '' } }

/** Puts an entry into the selected list. */
export async function addFile({ picked, prompt, message }: NewEntry): Promise<void> {
  const { selectedInstance } = useDashboard.getState()
  const { LISTA_SELECIONADA_ARQUIVOS: name, LISTA_DE_ARQUIVOS_COMPLETA: lists } = currentSettings()
  if (!picked) return toast.error(translate('files.pickFirst'))
  if (!prompt.trim()) return toast.error(translate('files.promptFirst'))
  if (!lists.some(({ nome }) => nome === name)) return toast.error(translate('lists.noneSelected'))
  const copy = await outcome(call('copiar-arquivo', picked.path, picked.name, selectedInstance), {
    done: 'files.added',
    refused: 'files.notAdded',
    failed: 'files.addingFailed',
  })
  if (!copy) return
  const entry = { file: fileNameIn(copy), prompt, message }
  changeEntries(name, entries => [...entries, entry], selectedInstance)
  endForm(fileForm, selectedInstance)
}

/** Removes an entry from the selected list, and its file from the computer's folder unless another entry sends it too. */
export async function removeEntry(entry: FileEntry): Promise<void> {
  const { selectedInstance } = useDashboard.getState()
  const { LISTA_SELECIONADA_ARQUIVOS: name, LISTA_DE_ARQUIVOS_COMPLETA: lists } = currentSettings()
  const isShared = lists.flatMap(list => entriesOf(list)).filter(({ file }) => file === entry.file).length > 1
  // A file that is missing, as after a copy of another account's settings, is gone already.
  const isGone = isShared || call('excluir-arquivo', entry.file, selectedInstance).then(() => true)
  const isRemoved = await outcome(isGone, {
    done: 'files.removed',
    refused: 'files.notRemoved',
    failed: 'files.notRemoved',
  })
  if (isRemoved) changeEntries(name, entries => without(entries, entry), selectedInstance)
}

export async function clearFileList(name: string): Promise<void> {
  const { selectedInstance } = useDashboard.getState()
  const { LISTA_DE_ARQUIVOS_COMPLETA: lists } = currentSettings()
  const isCleared = await outcome(call('limpar-arquivos-da-lista', name, selectedInstance, lists), {
    done: 'files.cleared',
    refused: 'files.notCleared',
    failed: 'files.clearingFailed',
  })
  if (isCleared) changeEntries(name, () => [], selectedInstance)
}

export async function deleteFileList(name: string): Promise<void> {
  const { selectedInstance } = useDashboard.getState()
  const { LISTA_DE_ARQUIVOS_COMPLETA: lists } = currentSettings()
  // The first one shows while none is selected.
  if (!name) return toast.error(translate('lists.noneSelected'))
  const isDeleted = await outcome(call('excluir-lista-e-arquivos', name, selectedInstance, lists), {
    done: 'files.deleted',
    refused: 'files.notDeleted',
    failed: 'files.deletingFailed',
  })
  if (isDeleted) removeList(fileLists, name, selectedInstance)
}

function changeEntries(name: string, change: (entries: FileEntry[]) => FileEntry[], instanceId: string): void {
  changeSettings(
    ({ LISTA_DE_ARQUIVOS_COMPLETA: lists }) => ({
      LISTA_DE_ARQUIVOS_COMPLETA: lists.map(list =>
        list.nome === name ? withEntries(list, change(entriesOf(list))) : list,
      ),
    }),
    instanceId,
  )
}

/** What the main process answers, or false where it did not do what it was asked for; the owner is told either way. */
async function outcome<Answer>(
  request: Answer | Promise<Answer>,
  texts: Record<'done' | 'refused' | 'failed', TextKey>,
): Promise<Answer | false> {
  try {
    const answer = await request
    if (!answer) return refuse(translate(texts.refused))
    toast.success(translate(texts.done))
    return answer
  } catch (error) {
    const failure = translate(texts.failed)
    console.error(failure, error)
    return refuse(failure)
  }
}
