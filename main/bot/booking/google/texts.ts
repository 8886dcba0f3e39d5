import type { Sentence, Sentences } from '../calendar.ts'
import { shownStart } from '../rules/clock.ts'
import { commonSentences, confirmed, noneFound, tomorrow, written } from '../sentences.ts'
import { menuOptions } from '../texts.ts'
import type { Appointment } from '../types.ts'

export const menu = `
Olá! Sou o assistente de agendamentos. 😊 Digite o número da opção desejada:

${menuOptions}

Se quiser sair, é só escrever *sair*.`

export const askDate = (clientMessage: string): Sentence =>
  written(
    `O cliente quer marcar um horário. Pergunte apenas para que dia, no formato DD/MM/AAAA, e dê ${tomorrow()} como exemplo.`,
    `Para que dia? Por exemplo: ${tomorrow()}.`,
    clientMessage,
  )

const titled = ({ title, start }: Appointment): string => (start ? `*${title}*, ${start}` : `*${title}*`)

/** What a customer hears whose appointments are in Google Calendar. */
export const sentences: Sentences = {
  ...commonSentences,

  invalidDate: () => `Não reconheci essa data. Digite o dia no formato DD/MM/AAAA, por exemplo ${tomorrow()}.`,
  invalidTime: () => 'Não reconheci esse horário. Digite a hora no formato HH:mm, por exemplo 14:30.',
  inBreak: mensagem => mensagem,
  tooFar: limit =>
    `Essa data está além do prazo em que agendamos, que é de ${limit}. Digite uma data mais próxima no formato DD/MM/AAAA, por exemplo ${tomorrow()}.`,
  tooSoon: limit =>
    `Os agendamentos são feitos com pelo menos ${limit} de antecedência. Por favor, escolha outra data e outro horário.\n\nDigite a data no formato DD/MM/AAAA, por exemplo ${tomorrow()}.`,
  taken: time => `O horário das ${time} não está disponível. Por favor, escolha outro.`,
  tooEarlyAgain: pause =>
    `Você agendou há pouco, e um novo agendamento só é possível depois de ${pause}. Tente de novo após esse período.`,
  askNote: () => 'Quer incluir alguma observação no agendamento? Se sim, é só escrever. Se não, responda *não*.',
  booked: ({ date, time, note, meetLink }) => ({
    prompt: [
      'Informe ao cliente que o agendamento dele está confirmado, com estes dados:',
      `- Data: ${date}`,
      `- Horário: ${time}`,
      ...(note ? [`- Observações: "${note}"`] : []),
      ...(meetLink ? ['', `Link da reunião: ${meetLink}`] : []),
      '',
      '1. Escreva uma mensagem curta e cordial de WhatsApp.',
      '2. Comece pela confirmação, sem cumprimentar.',
      '3. Repita a data e o horário exatamente como estão acima.',
      '4. Inclua as observações e o link só se estiverem acima, o link sem nenhuma alteração.',
      '5. Não acrescente dados, condições nem promessas.',
      '6. Não faça perguntas.',
    ].join('\n'),
    otherwise: confirmed(date, time, meetLink),
  }),
  noAppointments: (_purpose, chatId) => noneFound(chatId),
  invalidChoice: () => 'Não encontrei esse número na lista. Digite o número de um dos agendamentos, ou 0 para sair.',
  backToMenu: () => 'Tudo bem, nada foi alterado. Quando quiser agendar ou consultar, é só chamar! 😊',
  choiceGone: () => 'Não encontrei mais o agendamento escolhido. Escreva *sair* e comece de novo, por favor.',

  confirmCancelling: appointment =>
    `Tem certeza de que quer cancelar este agendamento?\n${titled(appointment)}\n\nResponda *SIM* para cancelar ou *NÃO* para manter.`,
  notCancelled: () => 'Não consegui cancelar o agendamento: ele continua marcado. Tente de novo mais tarde, por favor.',
  cancellingDropped: () => 'Tudo bem, o seu agendamento continua marcado.',

  askNewDate: appointment =>
    `Você escolheu este agendamento:\n\n${titled(appointment)}\n\nPara que dia quer mudar? Digite a nova data (DD/MM/AAAA).`,
  confirmMove: ({ title }, { dataInicio }) =>
    `Tem certeza de que quer mudar o agendamento para a nova data e o novo horário?\n*${title}*: ${shownStart(dataInicio)}\n\nResponda *SIM* para mudar ou *NÃO* para deixar como está.`,
  notMoved: () => 'Não consegui mudar o agendamento: ele continua no horário de antes.',
  moveDropped: () => 'Tudo bem, o seu agendamento continua como estava.',
}
