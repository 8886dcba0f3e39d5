import { channels } from '../../shared/channels.ts'
import { onCall, onMessage } from '../shell/index.ts'
import { getArquivosDir, getArquivosDisparoInteligenteDir, getArquivosFollowUpDir } from '../storage/index.ts'
import { clearFileList, copyInto, deleteFile, listFiles, uniqueName } from './files.ts'
import { pickFile } from './pick.ts'
import { saveWorkbook } from './workbook.ts'

/** The files that the owner gives the assistant: for the file lists, the follow-up steps and the campaigns. */
export function fileChannels(): void {
  onCall('open-file-dialog', (_page, filters) => pickFile(filters ?? []))
  onCall('save-excel-file', (_page, { data, defaultFilename }) =>
    saveWorkbook(Buffer.from(data, 'base64'), defaultFilename),
  )

  onCall('get-files-folder', (_page, instanceId) => getArquivosDir(instanceId))
  onMessage(channels.GET_ARQUIVOS, async (page, instanceId) => {
    page.send(channels.GET_ARQUIVOS, await listFiles(instanceId))
  })
  onCall('copiar-arquivo', (_page, source, name, instanceId) => copyInto(getArquivosDir, instanceId, source, name))
  onCall('excluir-arquivo', (_page, name, instanceId) => deleteFile(getArquivosDir(instanceId), name))
  onCall('excluir-lista-e-arquivos', (_page, ...request) => clearFileList(...request))
  onCall('limpar-arquivos-da-lista', (_page, listName, instanceId, lists) => {
    // Here a list that holds no files counts as missing.
    return clearFileList(listName, instanceId, lists?.filter(({ arquivos }) => Array.isArray(arquivos)) ?? null)
  })

  onCall('copiar-arquivo-followUp', (_page, source, name, instanceId) =>
    copyInto(getArquivosFollowUpDir, instanceId, source, name),
  )
  onCall('excluir-arquivo-followUp', (_page, name, instanceId) => deleteFile(getArquivosFollowUpDir(instanceId), name))

  onCall('copiar-arquivo-disparoInteligente', async (_page, source, instanceId) => {
    const name = uniqueName(source)
    return (await copyInto(getArquivosDisparoInteligenteDir, instanceId, source, name)) && name
  })
  onCall('excluir-arquivo-disparoInteligente', (_page, name, instanceId) =>
    deleteFile(getArquivosDisparoInteligenteDir(instanceId), name),
  )
}
