import type { RatingSettings } from '../../../shared/settings.ts'

export const texts = {
  warning: 'Devido à falta de interação, o atendimento será encerrado em breve.',
  closed: 'O atendimento foi encerrado!\n\nPor favor, avalie nosso atendimento:',
  whyThisGrade: 'Por favor, nos informe o motivo da sua avaliação:',
  howToAnswer: '_Digite o número da opção ou escreva sua resposta._',
  thanks: 'Obrigado pela sua avaliação! Seu feedback é muito importante para nós.',
}

/** Ends the conversation and asks for the grades that the owner wants to hear; for all of them while he has chosen none. */
export function ratingRequest(instance: RatingSettings): string {
  const low = instance.ANALYTICS_OPERACAO_1_3_ESTRELAS_ATIVO ? [1, 2, 3] : []
  const high = instance.ANALYTICS_OPERACAO_4_5_ESTRELAS_ATIVO ? [4, 5] : []
  const wanted = [...low, ...high]
  const grades = wanted.length > 0 ? wanted : [1, 2, 3, 4, 5]
  const lines = grades.map(n => `${'⭐'.repeat(n)} Digite *${n}* para ${n} ${n === 1 ? 'Estrela' : 'Estrelas'}`)
  return [instance.ANALYTICS_MENSAGEM_AVALIACAO || texts.closed, '', ...lines].join('\n')
}

/** What a customer can choose from as the reason for his grade; nothing where the owner has named none. */
export function reasonsFor(nota: number, instance: RatingSettings): string[] {
  const band = nota <= 3 ? '1_3' : '4_5'
  const fields = ([1, 2, 3] as const).map(n => `ANALYTICS_OPERACAO_${band}_ESTRELAS_CAMPO_${n}` as const)
  return fields.map(field => instance[field]).filter(Boolean)
}

export function reasonsQuestion(options: string[]): string {
  if (options.length === 0) return texts.whyThisGrade
  const lines = options.map((option, index) => `*${index + 1}* - ${option}`)
  return [texts.whyThisGrade, '', ...lines, '', texts.howToAnswer].join('\n')
}
