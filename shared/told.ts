/**
 * What the main process says to the owner, word for word. Whoever shows a sentence finds it here and says it in the language
 * of the window; a sentence may hold one value.
 */
export const told = {
  chooseFile: 'Escolher arquivo',
  saveWorkbook: 'Salvar arquivo Excel',

  noPath: 'Nenhum arquivo foi escolhido.',
  unknownKind: 'Este formato de arquivo não é aceito.',
  noAccess: 'O arquivo não existe mais ou não pode ser aberto.',
  empty: 'O arquivo está vazio.',
  unreadable: 'O arquivo está danificado, protegido por senha ou tem conteúdo demais.',
  noText: 'Não há texto legível neste arquivo. Confira se é o arquivo certo.',
  tooLong: 'É texto demais: a IA não conseguiria mais responder aos clientes. Use só as partes importantes.',
  noAnswer: 'A IA não conseguiu ler o conteúdo. Confira o arquivo e tente novamente.',
  nothingToTrain: 'Não há texto para treinar a IA.',
  chooseEngine: 'Escolha o modelo de IA para o treinamento.',
  keyRefused: 'A IA não aceita a sua chave (API key). Confira-a nas configurações da IA.',
  noBalance: 'A conta do serviço de IA está sem saldo.',
  noService: 'O serviço de IA não responde. Tente novamente mais tarde.',

  addAccount: 'Adicionar conta do Quendra',
  accountEmail: 'E-mail da sua conta comercial no Quendra',
  enterPassword: 'Digite a senha',
  passwordOf: 'Senha de {{email}} no Quendra',
  password: 'Senha',

  saveBackup: 'Salvar o backup da instância',
  chooseBackup: 'Escolher o backup',
  restoreBackup: 'Restaurar backup',
  replaceAccount: 'A instância "{{account}}" já existe. Deseja substituí-la?',
  replacedWithIt: 'As configurações, os arquivos e a conexão que ela tem agora serão trocados pelos do backup.',
  cancel: 'Cancelar',
  replace: 'Substituir',
  backupCancelled: 'O backup foi cancelado.',
  restoreCancelled: 'A restauração foi cancelada.',
  noneSelected: 'Nenhum arquivo foi selecionado.',
  noBackup: 'O arquivo não é um backup válido.',
  noSpace: 'Não há espaço suficiente no disco para restaurar o backup.',
  otherRestore: 'Outro backup ainda está sendo restaurado.',
  noAccount: 'A instância não foi encontrada.',
  nameTaken: 'Já existe uma instância com esse nome.',
  unknownAccount: 'A instância não existe.',

  campaignsNotStored: 'a lista de campanhas não pôde ser gravada',

  updating: 'Atualização das configurações',
  updatingNow: 'As configurações estão sendo atualizadas.',
  keepsAll:
    'O Pexaro está colocando as configurações em dia com esta versão.\n\nSuas chaves e os seus ajustes são preservados.',
  updated: 'Atualização concluída',
  updatedWell: 'As configurações foram atualizadas com sucesso.',
  keptAll: 'Elas estão em dia com esta versão, e os seus ajustes foram preservados.',

  workbooks: 'Arquivos do Excel',
  allFiles: 'Todos os arquivos',
  backups: 'Backup do Pexaro',
  pdfWithoutText:
    'Erro: nenhum texto foi extraído do PDF. Talvez ele seja formado por imagens: nesse caso, escolha uma foto (PNG ou JPG) de cada página.',

  updateFound: 'Atualização disponível',
  updateComes: 'Há uma nova versão do Pexaro. Ela chega em instantes.',
  updateLoaded: 'Atualização baixada',
  updateRestarts: 'A nova versão foi baixada. O Pexaro vai reiniciar para instalá-la.',
  updateFailed: 'Erro na atualização',
  updateLeft: 'Algo deu errado com a nova versão. O Pexaro continua com a versão atual.',

  isOpen: 'Pexaro já está aberto',
  isRunning: 'O Pexaro já está em execução neste computador.',
  notOpened: 'O Pexaro não pôde ser aberto',
}

type Name = keyof typeof told

export type Told = Record<Name, string>

/** One of these sentences as another language has it, which `tell` gives with its value; any other text stays. */
export function retold(text: string, tell: (name: Name, values: Record<string, string>) => string): string {
  for (const name of Object.keys(told) as Name[]) {
    const [before = '', value, after = ''] = told[name].split(/{{(\w+)}}/)
    if (!value && text === before) return tell(name, {})
    if (value && text.startsWith(before) && text.endsWith(after)) {
      return tell(name, { [value]: text.slice(before.length, text.length - after.length) })
    }
  }
  return text
}
