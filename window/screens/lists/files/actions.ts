import { changeSettings, currentSettings, useDashboard } from '../../../dashboard/index.ts'
import { translate } from '../../../i18n/index.ts'
import { call } from '../../../shell.ts'
import type { PickedFile } from '../../../ui/files/index.ts'
import { refuse, toast } from '../../../ui/toast.ts'
import { removeList } from '../editing.ts'
import { fileLists } from '../families.ts'
import { entriesOf, type FileEntry, withEntries } from './entries.ts'

/** Whether the file is in the selected list now. */
export async function addFile(picked: PickedFile | undefined, prompt: string, message: string): Promise<boolean> {
  const { selectedInstance } = useDashboard.getState()
  const { LISTA_SELECIONADA_ARQUIVOS: name, LISTA_DE_ARQUIVOS_COMPLETA: lists } = currentSettings()
  if (!picked) return refuse('Por favor, selecione um arquivo.')
  if (!prompt.trim()) return refuse('Por favor, escreva um prompt para o arquivo.')
  if (!lists.some(({ nome }) => nome === name)) return refuse(translate('lists.noneSelected'))
  const isCopied = await outcome(call('copiar-arquivo', picked.path, picked.name, selectedInstance), {
    done: 'Arquivo adicionado com sucesso!',
    refused: 'Erro ao salvar o arquivo.',
    failed: 'Erro ao processar o arquivo.',
  })
  const entry = { file: picked.name, prompt, message }
  if (isCopied) changeEntries(name, entries => [...entries, entry], selectedInstance)
  return isCopied
}

/** Removes a file from the computer's folder, and every entry of the selected list that sends it. */
export async function removeFile(file: string): Promise<void> {
  const { selectedInstance } = useDashboard.getState()
  const { LISTA_SELECIONADA_ARQUIVOS: name } = currentSettings()
  const isDeleted = await outcome(call('excluir-arquivo', file, selectedInstance), {
    done: 'Arquivo removido com sucesso!',
    refused: 'Erro ao excluir o arquivo.',
    failed: 'Erro ao processar a exclusão do arquivo.',
  })
  if (isDeleted) changeEntries(name, entries => entries.filter(entry => entry.file !== file), selectedInstance)
}

export async function clearFileList(name: string): Promise<void> {
  const { selectedInstance } = useDashboard.getState()
  const { LISTA_DE_ARQUIVOS_COMPLETA: lists } = currentSettings()
  const isCleared = await outcome(call('limpar-arquivos-da-lista', name, selectedInstance, lists), {
    done: 'Lista e arquivos relacionados foram limpos com sucesso!',
    refused: 'Erro ao limpar a lista.',
    failed: 'Erro ao processar a limpeza da lista.',
  })
  if (isCleared) changeEntries(name, () => [], selectedInstance)
}

export async function deleteFileList(name: string): Promise<void> {
  const { selectedInstance } = useDashboard.getState()
  const { LISTA_DE_ARQUIVOS_COMPLETA: lists } = currentSettings()
  const isDeleted = await outcome(call('excluir-lista-e-arquivos', name, selectedInstance, lists), {
    done: 'Lista e arquivos relacionados foram excluídos com sucesso!',
    refused: 'Erro ao excluir a lista e arquivos.',
    failed: 'Erro ao processar a exclusão da lista.',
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

/** Whether the main process did what it was asked for; the owner is told either way. */
async function outcome(
  answer: Promise<unknown>,
  texts: { done: string; refused: string; failed: string },
): Promise<boolean> {
  try {
    if (!(await answer)) return refuse(texts.refused)
  } catch (error) {
    console.error(texts.failed, error)
    return refuse(texts.failed)
  }
  toast.success(texts.done)
  return true
}
