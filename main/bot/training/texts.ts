import type { AssistantTrouble } from '../../../shared/assistant.ts'

const asks = (what: string, wish: string) =>
  `Você vai receber ${what}. Organize o conteúdo de forma clara e estruturada, para que sirva de material de treinamento do assistente. ${wish}`

const keepAll = 'Mantenha todas as informações importantes.'

/** What the model is told of a file's content. */
export const prompts = {
  pdf: asks('um texto extraído de um documento', keepAll),
  docx: asks('o texto extraído de um arquivo DOCX', keepAll),
  text: asks('o texto de um arquivo', `Formate também o conteúdo. ${keepAll}`),
  picture: asks('o que foi extraído de uma imagem', 'O material deve tratar do conteúdo da imagem.'),
  recording: asks('a transcrição de um áudio', 'O material deve tratar do conteúdo da gravação.'),
  sheet: asks('o texto extraído de uma planilha', keepAll),
}

export const pdfWithoutText = 'Erro: nenhum texto foi extraído do PDF. Talvez ele seja formado por imagens.'

export const failures = {
  noPath: 'Nenhum arquivo foi escolhido.',
  unknownKind: 'Este formato de arquivo não é aceito.',
  noAccess: 'O arquivo não existe mais ou não pode ser aberto.',
  empty: 'O arquivo está vazio.',
  locked: 'O arquivo está protegido por senha. Salve uma cópia sem senha e escolha essa cópia.',
  unreadable: 'O arquivo está danificado ou tem conteúdo demais.',
  noText: 'Não há texto legível neste arquivo. Confira se é o arquivo certo.',
  tooLong: 'É texto demais: a IA não conseguiria mais responder aos clientes. Use só as partes importantes.',
  noAnswer: 'A IA não conseguiu ler o conteúdo. Confira o arquivo e tente novamente.',
}

/** Why the assistant cannot help. */
export const troubles: Record<AssistantTrouble, string> = {
  key: 'A IA não aceita a sua chave (API key). Confira-a nas configurações da IA.',
  balance: 'A conta do serviço de IA está sem saldo.',
  service: 'O serviço de IA não responde. Tente novamente mais tarde.',
}
