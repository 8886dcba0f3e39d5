/** What the application itself asks a model. The instructions of each such request begin with one of these sentences. */
export const questions = {
  choice: 'Diga qual opção da lista corresponde à mensagem do cliente.',
  booking: 'Diga se o cliente quer marcar, ver, cancelar ou mudar um horário.',
  answer: 'Diga o que o cliente responde a uma pergunta da loja.',
  picture: 'Diga o que há nesta imagem.',
  rewording: 'Reescreva o texto da loja para o cliente.',
} as const

/** How a model says that it has found no option. */
export const NO_OPTION = '-1,0'

/** What a model says of a customer who does not answer the question. */
export const noAnswers = {
  givesUp: 'DESISTE',
  elsewhere: 'OUTRO',
  unclear: 'CONFUSO',
} as const
