import { translate } from '../../i18n/index.ts'
import { call } from '../../shell.ts'
import { toast } from '../toast.ts'

export interface PickedFile {
  path: string
  name: string
}

/** Has the owner choose a file of his computer. */
export async function pickFile(): Promise<PickedFile | undefined> {
  const picked = await call('open-file-dialog', null).catch(() => undefined)
  if (picked?.error === false) return { path: picked.path, name: picked.path.split(/[\\/]/).at(-1)! }
  if (picked === undefined) toast.error('Erro ao selecionar o arquivo.')
  else if (picked === null) toast.error('Nenhum arquivo selecionado.')
  else if (picked.message === 'FILE_READ_ERROR') toast.error(translate('listadearquivosT.erroLeituraArquivo'))
  else toast.error(translate('listadearquivosT.erroTamanhoArquivo', { size: picked.size }))
  return undefined
}
