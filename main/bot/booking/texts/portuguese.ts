import type { Weekday, WeekdayHours } from '../../../../shared/settings.ts'
import { tomorrow } from '../rules/dates.ts'

const days: Record<Weekday, { one: string; all: string }> = {
  domingo: { one: 'Domingo', all: 'aos domingos' },
  segunda: { one: 'Segunda', all: 'às segundas' },
  terca: { one: 'Terça', all: 'às terças' },
  quarta: { one: 'Quarta', all: 'às quartas' },
  quinta: { one: 'Quinta', all: 'às quintas' },
  sexta: { one: 'Sexta', all: 'às sextas' },
  sabado: { one: 'Sábado', all: 'aos sábados' },
}

/** By the numbers that `road/menu.ts` reads. */
const options = `1] Agendar um horário
2] Consultar os meus agendamentos
3] Cancelar um agendamento
4] Reagendar um agendamento`

const chooseAgain = `Digite o número da opção desejada:\n\n${options}\n\nPara sair, escreva *sair*.`

/** What customers read, in the order of a conversation. */
export const portuguese = {
  googleMenu: `
Olá! Sou o assistente de agendamentos. 😊 Digite o número da opção desejada:

${options}

Se quiser sair, é só escrever *sair*.`,
  tavrelMenu: `Vamos cuidar do seu agendamento? 😊

Digite o número da opção desejada:

${options.replace(/^/gm, '[')}

Se quiser sair do agendamento, é só escrever *sair*.`,
  notUnderstood: `Desculpe, não entendi. ${chooseAgain}`,
  backToMenu: `Tudo bem, nada foi alterado. ${chooseAgain}`,
  unknownCustomer: `Ainda não há agendamentos com o seu número. ${chooseAgain}`,

  askMode: 'Onde você prefere agendar? Digite o número:\n\n1 - Pela página do Quendra\n2 - Aqui pelo WhatsApp',
  askPhone: 'O WhatsApp não mostra o seu número. Qual é o seu telefone, com o DDD?',
  invalidPhone: 'Esse telefone não parece completo. Digite de novo com o DDD, por favor, por exemplo 11 98888-7777.',
  askName: 'Ainda não temos o seu cadastro, e ele é feito agora. Qual é o seu nome?',
  askEmail: 'E qual é o seu e-mail?',
  invalidEmail: 'Esse e-mail não parece completo. Digite de novo, por favor, por exemplo nome@exemplo.com.',
  noEmail: 'Sem e-mail não consigo fazer o seu cadastro por aqui. Em breve alguém da nossa equipe fala com você.',
  noEmailAlone:
    'Sem e-mail não consigo fazer o seu cadastro por aqui. Se alguém da sua família tiver um, comece de novo com ele, por favor.',
  askPassword: 'Agora escolha uma senha para o seu cadastro e digite aqui.',
  typePassword: 'A senha precisa ser digitada. Escreva em uma mensagem de texto, por favor.',
  whatPassword:
    'Com a senha, você entra no Quendra para ver os seus agendamentos. Escolha uma palavra e digite só ela aqui, ou escreva *sair*.',
  refusedPassword: 'O cadastro não foi aceito com essa senha. Digite outra, por favor, ou escreva *sair*.',
  notRegistered: 'Não consegui fazer o seu cadastro. Tente de novo mais tarde, por favor.',
  whichStaff: (list: string) => `Com quem você quer agendar? Digite o número:\n\n${list}`,
  whichService: (list: string) => `Qual serviço você quer agendar? Digite o número:\n\n${list}`,
  notOnList: 'Não encontrei essa opção. Digite um número da lista, ou escreva *sair*.',
  noStaff: 'No momento não há nenhum profissional disponível. Desculpe!',
  noServices: 'No momento não há nenhum serviço para agendar. Desculpe!',
  with: (what: string, whom: string) => `${what} com ${whom}`,

  askDate: () => `Para que dia? Por exemplo: ${tomorrow()}.`,
  invalidDate: () => `Não reconheci essa data. Digite o dia no formato DD/MM/AAAA, por exemplo ${tomorrow()}.`,
  pastDate: 'Não é possível agendar para datas passadas. Informe uma nova data para prosseguirmos.',
  pastTime: 'Não é possível agendar para datas/horários passados. Informe uma nova data para prosseguirmos.',
  holiday: 'Essa data é um feriado. Escolha outra data.',
  closedOn: (day: Weekday, open: [number: number, day: Weekday][], whose?: string) =>
    `${whose ? `${whose} não atende` : 'Não atendemos'} ${days[day].all}. Dias disponíveis:\n${open.map(([number, day]) => `${number} - ${days[day].one}`).join('\n')}`,
  week: (hours: [Weekday, WeekdayHours][]) =>
    `Atendemos nestes horários:\n${hours.map(([day, { inicio, fim }]) => `${days[day].one}: ${inicio} às ${fim}`).join('\n')}`,
  hours: ({ inicio, fim }: WeekdayHours, pause?: WeekdayHours) =>
    `Atendemos das ${inicio} às ${fim}${pause ? `, com pausa das ${pause.inicio} às ${pause.fim}` : ''}.`,
  freeHours: (hours: string) => `Horários livres: ${hours}.`,
  askTime: 'Qual horário fica melhor para você? Por exemplo: 09:00. Para sair do agendamento, basta escrever *sair*.',
  invalidTime: 'Não reconheci esse horário. Digite a hora no formato HH:mm, por exemplo 14:30.',
  outsideHours: ({ inicio, fim }: WeekdayHours) =>
    `O horário pedido está fora do expediente desse dia: ${inicio} às ${fim}. Informe outro horário!`,
  inBreak: ({ inicio, fim }: WeekdayHours) =>
    `Estamos em pausa das ${inicio} até ${fim}. Por favor, escolha outro horário.`,
  tooFar: (limit: string) =>
    `Essa data está além do prazo em que agendamos, que é de ${limit}. Digite uma data mais próxima no formato DD/MM/AAAA, por exemplo ${tomorrow()}.`,
  tooSoon: (limit: string) =>
    `Os agendamentos são feitos com pelo menos ${limit} de antecedência. Por favor, escolha outra data e outro horário.\n\nDigite a data no formato DD/MM/AAAA, por exemplo ${tomorrow()}.`,
  taken: (hour: string) => `O horário das ${hour} não está disponível. Por favor, escolha outro.`,
  full: 'Esse dia já está cheio. Para que outro dia você prefere?',
  colleaguesFree: (names: string, hour?: string) =>
    `${hour ? `Às ${hour}` : 'Nesse dia'}, ainda há vaga com ${names}. Se preferir, é só escrever o nome.`,
  whichColleague: (names: string) => `Sem problema! Com quem você prefere: ${names}?`,
  otherDay: 'Sem problema! Que outro dia e horário você prefere?',
  sameTime: 'Esse é o horário que você já tem. Para que outro dia e horário quer mudar?',
  tooEarlyAgain: (pause: string) =>
    `Você agendou há pouco, e um novo agendamento só é possível depois de ${pause}. Tente de novo após esse período.`,

  askDetail: (label: string) => `Para concluir, preciso só de mais um dado: *${label}*.`,
  askNote: 'Quer incluir alguma observação no agendamento? Se sim, é só escrever. Se não, responda *não*.',
  /** Stands in the shop's calendar before what the customer has added. */
  note: 'Observação',
  noteIsOptional: 'Sem resposta em 10 minutos, marco sem observação.',
  askNoteItself: 'Pode escrever a sua observação.',
  booked: ({ day, hour, meetLink = '' }: BookedFacts) =>
    `Pronto, o seu agendamento está confirmado para ${day} às ${hour}! ✅ ${meetLink}`.trim(),
  onlyFirst: 'Marquei só este horário. Para marcar o próximo, é só escrever!',
  notBooked: 'Desculpe, não consegui fazer o agendamento. Tente de novo mais tarde, por favor.',

  appointment: 'Agendamento',
  appointments: (list: string) => list,
  noAppointments: (number: string) => `Não encontrei nenhum agendamento futuro para o número ${number}.`,
  staffLooks: 'Se você marcou com alguém da nossa equipe, ela vai conferir e fala com você.',
  hidesNumber:
    'O WhatsApp esconde o seu número, e sem ele não encontro agendamentos seus. Em breve alguém da nossa equipe fala com você.',
  hidesNumberAlone:
    'O WhatsApp esconde o seu número, e sem ele não encontro agendamentos seus. Se você já marcou, confirme com a loja, por favor.',
  hiddenNumber: (page: string) =>
    `O WhatsApp esconde o seu número, e sem ele não consigo mostrar os seus agendamentos por aqui. Você pode ver, mudar e cancelar todos em ${page}, com o e-mail e a senha do seu cadastro.`,
  invalidChoice:
    'Não encontrei esse número na lista. Digite o número de um dos agendamentos, ou 0 para voltar ao menu.',
  oneByOne: 'Um de cada vez, por favor. Digite o número do primeiro; para o próximo, é só escrever depois.',
  choiceGone:
    'Não encontrei mais o agendamento escolhido. Se ainda quiser mudar alguma coisa, comece de novo, por favor.',

  whichToCancel: (list: string) =>
    `${list}\n\nDigite o número do agendamento que quer cancelar, ou 0 para voltar ao menu.`,
  confirmCancelling: (appointment: string) =>
    `Tem certeza de que quer cancelar este agendamento?\n${appointment}\n\nResponda *SIM* para cancelar ou *NÃO* para manter.`,
  cancelled: 'Pronto, o seu agendamento foi cancelado. ✅',
  notCancelled: 'Não consegui cancelar o agendamento: ele continua marcado. Tente de novo mais tarde, por favor.',
  cancellingDropped: 'Tudo bem, o seu agendamento continua marcado.',
  doubtful:
    'Pedi o cancelamento, mas o agendamento ainda aparece na agenda. A nossa equipe vai conferir e fala com você.',
  doubtfulAlone:
    'Pedi o cancelamento, mas o agendamento ainda aparece na agenda. Consulte de novo daqui a pouco, por favor.',

  whichToMove: (list: string) =>
    `${list}\n\nDigite o número do agendamento que quer remarcar, ou 0 para voltar ao menu.`,
  askNewDate: (appointment: string) =>
    `Você escolheu este agendamento:\n\n${appointment}\n\nPara que dia quer mudar? Digite a nova data (DD/MM/AAAA).`,
  confirmMove: (appointment: string) =>
    `Tem certeza de que quer mudar o agendamento para a nova data e o novo horário?\n${appointment}\n\nResponda *SIM* para mudar ou *NÃO* para deixar como está.`,
  moved: 'Pronto, o seu agendamento foi alterado! ✅',
  notMoved: 'Não consegui mudar o agendamento: ele continua no horário de antes.',
  moveDropped: 'Tudo bem, o seu agendamento continua como estava.',

  left: 'Tudo bem, saímos do agendamento: nada foi marcado nem alterado. Se precisar de mais alguma coisa, é só escrever! 😊',
  unreachable:
    'Não consegui acessar a agenda agora. Por favor, envie a sua última mensagem de novo daqui a pouco, ou escreva *sair*.',
  unavailable: 'No momento não é possível agendar por aqui. Em breve alguém da nossa equipe fala com você.',
  closed: 'No momento não é possível agendar por aqui. Desculpe!',
}

/** What a confirmation tells. */
interface BookedFacts {
  day: string
  hour: string
  note?: string
  meetLink?: string
}

export type Texts = typeof portuguese
