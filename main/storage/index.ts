export { clearAgendamentoJson, clearAllAgendamentos, getAllInstances, listInstances } from './instances.ts'
export { keepCopy, keepUnreadable, readJson, writeJson } from './json.ts'
export {
  applicationFolderPath,
  getAgendamentoFilePath,
  getArquivosDir,
  getArquivosDisparoInteligenteDir,
  getArquivosFollowUpDir,
  getAuthDir,
  getAvaliacoesFilePath,
  getCampanhasFilePath,
  getFollowUpFilePath,
  getSettingsFilePath,
  homeFolder,
  isPlainFileName,
} from './paths.ts'
