export { accountMaps, closeMaps, openMaps, sharedMap } from './accounts.ts'
export { makeFolder, move, replaceFile } from './files.ts'
export { removeFolder, replaceFolder, settleFolder, startSuccessor } from './folders.ts'
export { clearAllAgendamentos, getAllInstances } from './instances.ts'
export { contentOf, isOutOfReach, keepCopy, readJson, writeJson } from './json.ts'
export { listFile, type Writing } from './list-file.ts'
export {
  applicationFolderPath,
  CHATS_FOLDER,
  getAgendamentoFilePath,
  getArquivosDir,
  getArquivosDisparoInteligenteDir,
  getArquivosFollowUpDir,
  getAuthDir,
  getAvaliacoesFilePath,
  getCampanhasFilePath,
  getChatsFolder,
  getCredentialsFilePath,
  getFollowUpFilePath,
  getSettingsFilePath,
  getSpeechFilePath,
  homeFolder,
  isPlainFileName,
} from './paths.ts'
export { BYTES_PER_FILE, progressOf } from './progress.ts'
export { tidyUp } from './tidy-up.ts'
export { entriesOf, hasRoomFor, unzip } from './unzip.ts'
