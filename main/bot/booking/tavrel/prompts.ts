import { config } from '../../../config.ts'
import { type Prompts, prompts, task } from '../prompts.ts'
import { tomorrow } from '../rules/dates.ts'

const confirmation = 'peça que responda SIM para confirmar ou NÃO para desistir.'

/** What a model writes to a customer whose appointments are at Tavrel. While a password is near, no model hears of it. */
export const tavrelPrompts: Prompts = {
  ...prompts,
  askMode: () =>
    task(
      'O cliente quer agendar. Apresente as opções e peça o número de uma delas:\n\n1 - Agendar pela página do Quendra\n2 - Agendar aqui pelo WhatsApp\n\n',
    ),
  askPhone: () =>
    task(
      'O WhatsApp esconde o número do cliente, e o agendamento precisa dele. Pergunte apenas o telefone dele, com o DDD.',
    ),
  askName: () =>
    task('O número do cliente ainda não está cadastrado no Quendra, e o cadastro é feito agora. Pergunte o nome dele.'),
  whichStaff: list =>
    task(`Estes são os profissionais disponíveis:\n\n${list}\n\nPeça ao cliente que escolha um, digitando o número.`),
  whichService: list =>
    task(`Estes são os serviços disponíveis:\n\n${list}\n\nPeça ao cliente que escolha um, digitando o número.`),
  notOnList: () =>
    task(
      'A resposta do cliente não está na lista. Peça o número de um item da lista e diga que, para sair do agendamento, basta escrever *sair*.',
    ),

  invalidDate: () =>
    task(`A resposta do cliente não é uma data válida. Peça a data no formato DD/MM/AAAA, por exemplo ${tomorrow()}.`),
  invalidTime: () => task('A resposta do cliente não é um horário válido. Peça o horário no formato HH:mm.'),
  tooFar: limit =>
    task(
      `Informe ao cliente que a data pedida está além do prazo em que agendamos, que é de ${limit}. Peça outra data no formato DD/MM/AAAA, por exemplo ${tomorrow()}.`,
    ),
  tooSoon: limit =>
    task(
      `Informe ao cliente que os agendamentos são feitos com pelo menos ${limit} de antecedência. Peça outra data no formato DD/MM/AAAA, por exemplo ${tomorrow()}.`,
    ),
  taken: hour => task(`Informe ao cliente que o horário das ${hour} não está disponível. Peça outro horário.`),
  tooEarlyAgain: pause =>
    task(
      `O cliente agendou há pouco. Informe a ele que um novo agendamento só é possível depois de ${pause}, e que ele pode voltar depois desse período.`,
    ),
  askNote: () =>
    task(
      'O cliente está agendando. Pergunte se ele quer incluir alguma observação no agendamento e diga que, se não quiser, basta responder "não".',
    ),
  booked: ({ day, hour, note, meetLink }) =>
    [
      'Você é o assistente de agendamento. Informe ao cliente que o agendamento dele está confirmado, com estes dados:',
      `- Data: ${day}`,
      `- Horário: ${hour}`,
      ...(note ? [`- Observações: "${note}"`] : []),
      ...(meetLink ? [`- Link da reunião: ${meetLink}`] : []),
      '',
      `1. Termine com uma linha que diga que alterações podem ser feitas em ${config.PEXARO_BOOKING_URL}`,
      '2. Escreva uma mensagem curta e cordial de WhatsApp.',
      '3. Comece com um emoji.',
      '4. Inclua o lembrete de avisar com antecedência se algo mudar.',
      '5. Use no máximo 60 palavras, sem cumprimentar.',
    ].join('\n'),

  noAppointments: number =>
    task(`O cliente procura os agendamentos dele. Informe a ele que não há nenhum para o número ${number}.`),
  invalidChoice: () => task('A resposta do cliente não é um número da lista. Peça um número que esteja nela.'),
  choiceGone: () => task('O agendamento que o cliente escolheu não foi encontrado. Informe que houve um erro.'),

  confirmCancelling: appointment =>
    task(`O cliente quer cancelar este agendamento:\n\n- ${appointment}\n\nRepita-o e ${confirmation}`),
  notCancelled: () => task('Houve um erro, e o cancelamento não foi feito. Informe isso ao cliente.'),
  cancellingDropped: () =>
    task('O cliente não confirmou o cancelamento. Informe a ele que o agendamento continua marcado.'),

  askNewDate: appointment =>
    task(
      `O cliente quer mudar este agendamento:\n\n- ${appointment}\n\nRepita-o e pergunte apenas a nova data, no formato DD/MM/AAAA.`,
    ),
  confirmMove: appointment =>
    task(`O cliente quer mudar um agendamento para este horário:\n\n- ${appointment}\n\nRepita-o e ${confirmation}`),
  notMoved: () => task('Houve um erro, e o agendamento não foi alterado. Informe isso ao cliente.'),
  moveDropped: () => task('O cliente não confirmou a mudança. Informe a ele que o agendamento continua como estava.'),
}
