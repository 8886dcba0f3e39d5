import { config } from '../../../config.ts'
import type { Sentences } from '../calendar.ts'
import { dayOf, hourOf } from '../rules/clock.ts'
import { shownDay } from '../rules/dates.ts'
import {
  commonSentences,
  confirmed,
  noneFound,
  numberIn,
  plainSentences as plain,
  titled,
  tomorrow,
  written,
} from '../sentences.ts'
import { menuOptions, texts } from '../texts.ts'
import { translated } from '../wording.ts'

/** Also what the customer reads when no model writes the menu. */
const menu = `Vamos cuidar do seu agendamento? 😊

Digite o número da opção desejada:

${menuOptions.replace(/^/gm, '[')}

Se quiser sair do agendamento, é só escrever *sair*.`

const modes = '1 - Agendar pela página do Quendra\n2 - Agendar aqui pelo WhatsApp'

const chooseAgain = 'Não encontrei essa opção. Digite um número da lista, ou escreva *sair*.'

/** The road up to the day, which only Tavrel has. */
export const questions = {
  askMode: () =>
    written(
      `O cliente quer agendar. Apresente as opções e peça o número de uma delas:\n\n${modes}\n\n`,
      `Onde você prefere agendar? Digite o número:\n\n${modes}`,
    ),

  askPhone: () =>
    written(
      'O WhatsApp esconde o número do cliente, e o agendamento precisa dele. Pergunte apenas o telefone dele, com o DDD.',
      'O WhatsApp não mostra o seu número. Qual é o seu telefone, com o DDD?',
    ),
  askName: () =>
    written(
      'O número do cliente ainda não está cadastrado no Quendra, e o cadastro é feito agora. Pergunte o nome dele.',
      'Ainda não temos o seu cadastro, e ele é feito agora. Qual é o seu nome?',
    ),
  askEmail: (name: string) =>
    written(`O cliente se chama "${name}". Pergunte apenas o e-mail dele.`, 'E qual é o seu e-mail?'),

  whichStaff: (list: string) =>
    written(
      `Estes são os profissionais disponíveis:\n\n${list}\n\nPeça ao cliente que escolha um, digitando o número.`,
      `Com quem você quer agendar? Digite o número:\n\n${list}`,
    ),
  noStaff: () => written('Informe ao cliente que no momento não há nenhum profissional disponível.', texts.closed),
  whichService: (list: string) =>
    written(
      `Estes são os serviços disponíveis:\n\n${list}\n\nPeça ao cliente que escolha um, digitando o número.`,
      `Qual serviço você quer agendar? Digite o número:\n\n${list}`,
    ),
  noServices: () => written('Informe ao cliente que no momento não há nenhum serviço para agendar.', texts.closed),
  notOnList: (choice: 'profissional' | 'serviço', typed: string) =>
    /^\s*\d+\s*$/.test(typed)
      ? written(
          `O cliente escolheu "${typed.trim()}", e a lista não tem esse número. Peça um número que esteja na lista.`,
          chooseAgain,
        )
      : written(
          `O cliente respondeu "${typed.trim()}", e isso não é um número. Peça o número de um ${choice} da lista e diga que, para sair do agendamento, basta escrever *sair*.`,
          chooseAgain,
        ),
  askDate: (service: string) =>
    written(
      `O cliente escolheu o serviço "${service}". Pergunte apenas para que dia, no formato DD/MM/AAAA, e dê ${tomorrow()} como exemplo.`,
      `Para que dia? Por exemplo: ${tomorrow()}.`,
    ),
}

/** The password is near: no model hears of it. */
export const registration = {
  invalidPhone: 'Esse telefone não parece completo. Digite de novo com o DDD, por favor, por exemplo 11 98888-7777.',
  invalidEmail: 'Esse e-mail não parece completo. Digite de novo, por favor, por exemplo nome@exemplo.com.',
  askPassword: 'Agora escolha uma senha para o seu cadastro e digite aqui.',
  typePassword: 'A senha precisa ser digitada. Escreva em uma mensagem de texto, por favor.',
  whatPassword:
    'Com a senha, você entra no Quendra para ver os seus agendamentos. Escolha uma e digite aqui, ou escreva *sair*.',
  refused: 'O cadastro não foi aceito com essa senha. Digite outra, por favor, ou escreva *sair*.',
  failed: 'Não consegui fazer o seu cadastro. Tente de novo mais tarde, por favor.',
}

export const hiddenNumber = `O WhatsApp esconde o seu número, e sem ele não consigo mostrar os seus agendamentos por aqui. Você pode ver, mudar e cancelar todos em ${config.PEXARO_BOOKING_URL}, com o e-mail e a senha do seu cadastro.`

const confirmation = 'peça que responda SIM, nessa palavra e sem traduzir, para confirmar, ou NÃO para desistir.'

/** What a customer hears whose appointments are at Tavrel. */
export const sentences: Sentences = {
  ...commonSentences,
  menu: () => translated(menu),

  invalidDate: typed =>
    written(
      `O cliente respondeu "${typed.trim()}", e isso não é uma data válida. Peça a data no formato DD/MM/AAAA, por exemplo ${tomorrow()}.`,
      plain.invalidDate(),
    ),
  invalidTime: typed =>
    written(
      `O cliente respondeu "${typed.trim()}", e isso não é um horário válido. Peça o horário no formato HH:mm.`,
      plain.invalidTime(),
    ),
  inBreak: refusal =>
    written(
      'Informe ao cliente que o horário pedido fica no intervalo da equipe. Peça outro horário.',
      plain.inBreak(refusal),
    ),
  tooFar: limit =>
    written(
      `Informe ao cliente que a data pedida está além do prazo em que agendamos, que é de ${limit}. Peça outra data no formato DD/MM/AAAA, por exemplo ${tomorrow()}.`,
      plain.tooFar(limit),
    ),
  tooSoon: limit =>
    written(
      `Informe ao cliente que os agendamentos são feitos com pelo menos ${limit} de antecedência. Peça outra data no formato DD/MM/AAAA, por exemplo ${tomorrow()}.`,
      plain.tooSoon(limit),
    ),
  taken: hour =>
    written(`Informe ao cliente que o horário das ${hour} não está disponível. Peça outro horário.`, plain.taken(hour)),
  tooEarlyAgain: pause =>
    written(
      `O cliente agendou há pouco. Informe a ele que um novo agendamento só é possível depois de ${pause}, e que ele pode voltar depois desse período.`,
      plain.tooEarlyAgain(pause),
    ),
  askNote: () =>
    written(
      'O cliente está agendando. Pergunte se ele quer incluir alguma observação no agendamento e diga que, se não quiser, basta responder "não".',
      'Quer incluir alguma observação no agendamento? Se não, responda *não*.',
    ),
  booked: (start, note, meetLink) => ({
    prompt: [
      'Você é o assistente de agendamento. Informe ao cliente que o agendamento dele está confirmado, com estes dados:',
      `- Data: ${shownDay(dayOf(start))}`,
      `- Horário: ${hourOf(start)}`,
      ...(note ? [`- Observações: "${note}"`] : []),
      ...(meetLink ? [`- Link da reunião: ${meetLink}`] : []),
      '',
      `1. Termine com esta linha: "Alterações podem ser feitas em ${config.PEXARO_BOOKING_URL}".`,
      '2. Escreva uma mensagem curta e cordial de WhatsApp.',
      '3. Comece com um emoji.',
      '4. Inclua o lembrete de avisar com antecedência se algo mudar.',
      '5. Use no máximo 60 palavras, sem cumprimentar.',
    ].join('\n'),
    otherwise: confirmed(start, meetLink),
  }),

  noAppointments: (purpose, chatId) =>
    written(
      `O cliente quer ${purpose} um agendamento. Informe a ele que não há nenhum para o número ${numberIn(chatId)}.`,
      noneFound(chatId),
    ),
  invalidChoice: typed =>
    written(
      `O cliente escolheu "${typed.trim()}", e isso não é um número da lista. Peça um número que esteja nela.`,
      plain.invalidChoice(),
    ),
  choiceGone: () =>
    written('O agendamento que o cliente escolheu não foi encontrado. Informe que houve um erro.', plain.choiceGone()),

  confirmCancelling: appointment =>
    written(
      `O cliente quer cancelar este agendamento:\n\n- ${titled(appointment)}\n\nRepita-o e ${confirmation}`,
      `Quer cancelar este agendamento? Responda *SIM* ou *NÃO*.\n\n${titled(appointment)}`,
    ),
  notCancelled: () =>
    written('Houve um erro, e o cancelamento não foi feito. Informe isso ao cliente.', plain.notCancelled()),
  cancellingDropped: () =>
    written(
      'O cliente não confirmou o cancelamento. Informe a ele que o agendamento continua marcado.',
      plain.cancellingDropped(),
    ),

  askNewDate: appointment =>
    written(
      `O cliente quer mudar este agendamento:\n\n- ${titled(appointment)}\n\nRepita-o e pergunte apenas a nova data, no formato DD/MM/AAAA.`,
      `${titled(appointment)}\n\nPara que dia quer mudar? Por exemplo: ${tomorrow()}.`,
    ),
  confirmMove: ({ title }, { dataInicio }) =>
    written(
      `O cliente quer mudar um agendamento para este horário:\n\n- ${titled({ title, start: dataInicio })}\n\nRepita-o e ${confirmation}`,
      `Quer mudar o agendamento para este horário? Responda *SIM* ou *NÃO*.\n\n${titled({ title, start: dataInicio })}`,
    ),
  notMoved: () =>
    written('Houve um erro, e o agendamento não foi alterado. Informe isso ao cliente.', plain.notMoved()),
  moveDropped: () =>
    written(
      'O cliente não confirmou a mudança. Informe a ele que o agendamento continua como estava.',
      plain.moveDropped(),
    ),
}
