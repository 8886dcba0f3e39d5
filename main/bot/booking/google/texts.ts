import type { Sentence, Sentences } from '../calendar.ts'
import { HOUR_MS, shownStart } from '../rules/clock.ts'
import { menuOptions } from '../texts.ts'
import type { Appointment } from '../types.ts'

const assistant = 'Você é o assistente de agendamento e fala com um cliente pelo WhatsApp.'
const short = 'Seja breve, cordial e não cumprimente o cliente.'

export const menu = `
Olá! Sou o assistente de agendamentos. 😊 Digite o número da opção desejada:

${menuOptions}

Se quiser sair, é só escrever *sair*.`

export const askDate = (clientMessage: string): Sentence => ({
  prompt: `${assistant} O cliente quer marcar um horário. Pergunte apenas para que dia, no formato DD/MM/AAAA, e dê ${tomorrow()} como exemplo. ${short}`,
  clientMessage,
})

/** An example that nobody has to wait for. */
const tomorrow = (): string => shownStart(new Date(Date.now() + 24 * HOUR_MS).toISOString()).slice(0, 10)

const titled = ({ title, start }: Appointment): string => (start ? `*${title}*, ${start}` : `*${title}*`)

/** What a customer hears whose appointments are in Google Calendar. */
export const sentences: Sentences = {
  invalidDate: () => `Não reconheci essa data. Digite o dia no formato DD/MM/AAAA, por exemplo ${tomorrow()}.`,
  askTime: () => ({
    prompt: `${assistant} O dia está escolhido. Pergunte apenas o horário, no formato HH:mm, e dê 09:00 como exemplo. Termine lembrando que, para sair do agendamento, basta escrever *sair*. ${short}`,
  }),
  invalidTime: () => 'Não reconheci esse horário. Digite a hora no formato HH:mm, por exemplo 14:30.',
  inBreak: mensagem => mensagem,
  tooFar: limit =>
    `Essa data está além do prazo em que agendamos, que é de ${limit}. Digite uma data mais próxima no formato DD/MM/AAAA, por exemplo ${tomorrow()}.`,
  tooSoon: limit =>
    `Os agendamentos são feitos com pelo menos ${limit} de antecedência. Por favor, escolha outra data e outro horário.\n\nDigite a data no formato DD/MM/AAAA, por exemplo ${tomorrow()}.`,
  taken: time => `O horário das ${time} não está disponível. Por favor, escolha outro.`,
  tooEarlyAgain: pause =>
    `Você agendou há pouco, e um novo agendamento só é possível depois de ${pause}. Tente de novo após esse período.`,
  askDetail: label => ({
    prompt: `${assistant} Para concluir o agendamento, falta um dado do cliente: "${label}". Peça apenas esse dado. ${short}`,
  }),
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
  }),
  notBooked: () => ({
    prompt: `${assistant} Houve um erro, e o agendamento não foi feito. Informe isso ao cliente, peça desculpas e diga que ele pode tentar de novo mais tarde. ${short}`,
  }),

  appointments: list => ({
    prompt: `${assistant} O cliente quer consultar os agendamentos dele, e estes foram encontrados:\n\n${list}\n\nApresente todos ao cliente, com os títulos, as datas e os horários exatamente como estão. ${short} NÃO FAÇA PERGUNTAS.`,
  }),
  noAppointments: (purpose, chatId) =>
    purpose === 'remarcar'
      ? `Não encontrei nenhum agendamento futuro para o cliente ${chatId}.`
      : 'Não encontrei nenhum agendamento futuro no seu nome.',
  whichToCancel: list => asksForNumber('cancelar', list),
  whichToMove: list => asksForNumber('remarcar', list),
  invalidChoice: () => 'Não encontrei esse número na lista. Digite o número de um dos agendamentos, ou 0 para sair.',
  backToMenu: () => 'Tudo bem, nada foi alterado. Quando quiser agendar ou consultar, é só chamar! 😊',
  choiceGone: () => 'Não encontrei mais o agendamento escolhido. Escreva *sair* e comece de novo, por favor.',

  confirmCancelling: appointment =>
    `Tem certeza de que quer cancelar este agendamento?\n${titled(appointment)}\n\nResponda *SIM* para cancelar ou *NÃO* para manter.`,
  cancelled: () => ({
    prompt: `${assistant} O agendamento que o cliente pediu para cancelar foi cancelado. Informe isso a ele. ${short}`,
  }),
  notCancelled: () => 'Não consegui cancelar o agendamento: ele continua marcado. Tente de novo mais tarde, por favor.',
  cancellingDropped: () => 'Tudo bem, o seu agendamento continua marcado.',

  askNewDate: appointment =>
    `Você escolheu este agendamento:\n\n${titled(appointment)}\n\nPara que dia quer mudar? Digite a nova data (DD/MM/AAAA).`,
  askNewTime: date => ({
    prompt: `${assistant} O cliente está remarcando um agendamento e informou a nova data, que está anotada: ${date}, e falta o horário. Pergunte apenas o novo horário, no formato HH:mm. ${short}`,
  }),
  confirmMove: ({ title }, { dataInicio }, typedTime) =>
    `Tem certeza de que quer mudar o agendamento para a nova data e o novo horário?\n*${title}*: ${shownStart(dataInicio).slice(0, 10)} ${typedTime.trim()}\n\nResponda *SIM* para mudar ou *NÃO* para deixar como está.`,
  moved: () => ({
    prompt: `${assistant} O agendamento do cliente foi remarcado com sucesso para a data e o horário que ele pediu. Confirme isso a ele. ${short}`,
  }),
  notMoved: () => 'Não consegui mudar o agendamento: ele continua no horário de antes.',
  moveDropped: () => 'Tudo bem, o seu agendamento continua como estava.',
}

const asksForNumber = (purpose: 'cancelar' | 'remarcar', list: string): Sentence => ({
  prompt: `${assistant} O cliente quer ${purpose} um agendamento, e estes foram encontrados:\n\n${list}\n\nApresente a lista inteira, com os números, os títulos, as datas e os horários exatamente como estão. Pergunte o número do agendamento que ele quer ${purpose} e diga que 0 volta ao menu. ${short}`,
})
