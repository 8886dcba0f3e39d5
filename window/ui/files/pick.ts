import type { CallArguments } from '../../../shared/channels.ts'
import { translate } from '../../i18n/index.ts'
import { call } from '../../shell.ts'
import { toast } from '../toast.ts'

export interface PickedFile {
  path: string
  name: string
}

export type FileFilters = CallArguments<'open-file-dialog'>[0]

/** What a path ends with, on this computer or another system's. */
export const fileNameIn = (path: string): string => path.split(/[\\/]/).at(-1)!

/** Has the owner choose a file of his computer, of any kind unless there are filters. */
export async function pickFile(filters: FileFilters = null): Promise<PickedFile | undefined> {
  const picked = await call('open-file-dialog', filters).catch(() => undefined)
  if (picked?.error === false) return { path: picked.path, name: fileNameIn(picked.path) }
  if (picked === undefined) toast.error(translate('files.notPicked'))
  else if (picked === null) toast.error(translate('files.nonePicked'))
  else if (picked.message === 'FILE_READ_ERROR') toast.error(translate('listadearquivosT.erroLeituraArquivo'))
  else toast.error(translate('listadearquivosT.erroTamanhoArquivo', { size: picked.size }))
  return undefined
}
