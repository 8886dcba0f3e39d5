import { numberOf, readableNumber } from '../../../shared/phone-numbers.ts'
import { HOUR_MS } from '../../../shared/units.ts'
import type { Sentence, Sentences } from './calendar.ts'
import { dayOf, hourOf, momentOf } from './rules/clock.ts'
import { shown, shownDay } from './rules/dates.ts'
import type { Appointment } from './types.ts'

/** A sentence that a model writes in the customer's language, and what is said where it writes nothing. */
export const written = (task: string, otherwise: string, clientMessage?: string): Sentence => ({
  prompt: `Você é o assistente de agendamento e fala com um cliente pelo WhatsApp. ${task} Seja breve, cordial e não cumprimente o cliente.`,
  otherwise,
  clientMessage,
})

/** An example that nobody has to wait for. */
export const tomorrow = (): string => shownDay(dayOf(momentOf(Date.now() + 24 * HOUR_MS)))

/** Said as they stand with Google Calendar, and with Tavrel where no model words them. */
export const plainSentences = {
  invalidDate: () => `Não reconheci essa data. Digite o dia no formato DD/MM/AAAA, por exemplo ${tomorrow()}.`,
  invalidTime: () => 'Não reconheci esse horário. Digite a hora no formato HH:mm, por exemplo 14:30.',
  inBreak: (refusal: string) => refusal,
  tooFar: (limit: string) =>
    `Essa data está além do prazo em que agendamos, que é de ${limit}. Digite uma data mais próxima no formato DD/MM/AAAA, por exemplo ${tomorrow()}.`,
  tooSoon: (limit: string) =>
    `Os agendamentos são feitos com pelo menos ${limit} de antecedência. Por favor, escolha outra data e outro horário.\n\nDigite a data no formato DD/MM/AAAA, por exemplo ${tomorrow()}.`,
  taken: (hour: string) => `O horário das ${hour} não está disponível. Por favor, escolha outro.`,
  tooEarlyAgain: (pause: string) =>
    `Você agendou há pouco, e um novo agendamento só é possível depois de ${pause}. Tente de novo após esse período.`,

  invalidChoice: () =>
    'Não encontrei esse número na lista. Digite o número de um dos agendamentos, ou 0 para voltar ao menu.',
  choiceGone: () =>
    'Não encontrei mais o agendamento escolhido. Se ainda quiser mudar alguma coisa, comece de novo, por favor.',
  notCancelled: () => 'Não consegui cancelar o agendamento: ele continua marcado. Tente de novo mais tarde, por favor.',
  cancellingDropped: () => 'Tudo bem, o seu agendamento continua marcado.',
  notMoved: () => 'Não consegui mudar o agendamento: ele continua no horário de antes.',
  moveDropped: () => 'Tudo bem, o seu agendamento continua como estava.',
} satisfies Partial<Sentences>

/** What customers hear with either calendar, in the order of a conversation; the rest stands with each calendar. */
export const commonSentences = {
  askTime: () =>
    written(
      'O dia está escolhido. Pergunte apenas o horário, no formato HH:mm, e dê 09:00 como exemplo. Termine lembrando que, para sair do agendamento, basta escrever *sair*.',
      'Qual horário fica melhor para você? Por exemplo: 09:00. Para sair do agendamento, basta escrever *sair*.',
    ),
  askDetail: label =>
    written(
      `Para concluir o agendamento, falta um dado do cliente: "${label}". Peça apenas esse dado.`,
      `Para concluir, preciso só de mais um dado: *${label}*.`,
    ),
  askNoteItself: () =>
    written(
      'O cliente quer incluir uma observação no agendamento. Peça apenas que ele escreva a observação.',
      'Pode escrever a sua observação.',
    ),
  notBooked: () =>
    written(
      'Houve um erro, e o agendamento não foi feito. Informe isso ao cliente, peça desculpas e diga que ele pode tentar de novo mais tarde.',
      'Desculpe, não consegui fazer o agendamento. Tente de novo mais tarde, por favor.',
    ),

  appointments: list =>
    written(
      `O cliente quer consultar os agendamentos dele, e estes foram encontrados:\n\n${list}\n\nApresente todos ao cliente, com os títulos, as datas e os horários exatamente como estão. NÃO FAÇA PERGUNTAS.`,
      list,
    ),
  whichToCancel: list => asksForNumber('cancelar', list),
  whichToMove: list => asksForNumber('remarcar', list),

  cancelled: () =>
    written(
      'O agendamento que o cliente pediu para cancelar foi cancelado. Informe isso a ele.',
      'Pronto, o seu agendamento foi cancelado. ✅',
    ),

  moved: () =>
    written(
      'O agendamento do cliente foi remarcado com sucesso para a data e o horário que ele pediu. Confirme isso a ele.',
      'Pronto, o seu agendamento foi alterado! ✅',
    ),
} satisfies Partial<Sentences>

const asksForNumber = (purpose: 'cancelar' | 'remarcar', list: string): Sentence =>
  written(
    `O cliente quer ${purpose} um agendamento, e estes foram encontrados:\n\n${list}\n\nApresente a lista inteira, com os números, os títulos, as datas e os horários exatamente como estão. Pergunte o número do agendamento que ele quer ${purpose} e diga que 0 volta ao menu.`,
    `${list}\n\nDigite o número do agendamento que quer ${purpose}, ou 0 para voltar ao menu.`,
  )

/** Confirms an appointment where no model does. */
export const confirmed = (start: string, meetLink = ''): string =>
  `Pronto, o seu agendamento está confirmado para ${shownDay(dayOf(start))} às ${hourOf(start)}! ✅ ${meetLink}`.trim()

/** An appointment as customers know it. */
export const titled = ({ title, start }: Pick<Appointment, 'title' | 'start'>): string =>
  `*${title}*${start ? `: ${shown(start)}` : ''}`

/** A customer's own number, as people write it. */
export const numberIn = (chatId: string): string => readableNumber(numberOf(chatId))

export const noneFound = (chatId: string): string =>
  `Não encontrei nenhum agendamento futuro para o número ${numberIn(chatId)}.`
