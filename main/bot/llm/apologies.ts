/** What is said in place of an answer. A customer who asked something may read it; nothing stores it or passes it on. */
export const apologies = {
  noReply: 'Desculpe, não encontrei uma resposta adequada para a sua mensagem.',
  failedReply: 'Desculpe, não consegui entender a sua solicitação.',
  trouble: 'Desculpe, houve um problema. Por favor, tente novamente em instantes.',

  emptyAnswer: 'Desculpe, não foi possível processar a sua solicitação. Por favor, tente novamente.',
  failedAnswer: 'Ocorreu um erro ao processar a sua solicitação. Por favor, tente novamente.',

  voiceNote: 'Desculpe, não consegui ouvir o seu áudio. Você pode enviá-lo de novo ou escrever?',
  image: 'Não foi possível analisar a imagem. Por favor, tente enviá-la novamente.',
  video: 'Não foi possível analisar o vídeo. Verifique se o arquivo é um vídeo válido e tente novamente.',
  file: 'Não foi possível analisar o arquivo. Verifique se ele é válido e tente novamente.',
  pdf: 'Desculpe, não consegui processar o arquivo PDF. Por favor, tente novamente mais tarde.',
  pdfKey: '❌ Erro: a chave da API da OpenAI não está configurada ou é inválida.',
  pdfQuota: '❌ Erro: o limite de uso da API da OpenAI foi excedido.',
} as const

const texts = new Set<string>(Object.values(apologies))

export const isApology = (text: string): boolean => texts.has(text.trim())
