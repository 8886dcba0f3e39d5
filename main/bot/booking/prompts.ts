import { tomorrow } from './rules/dates.ts'
import type { Texts } from './texts/index.ts'

type Facts<Name extends keyof Texts> = Texts[Name] extends (...facts: infer F) => string ? F : []

/** One of our texts by its name, with the facts that it takes. */
export type Line = { [Name in keyof Texts]: [name: Name, ...facts: Facts<Name>] }[keyof Texts]

/** What a model writes in place of a text, in the customer's language. */
export type Prompts = { [Name in keyof Texts]?: (...facts: Facts<Name>) => string }

export const task = (text: string): string =>
  `Você é o assistente de agendamento e fala com um cliente pelo WhatsApp. ${text} Seja breve, cordial e não cumprimente o cliente.`

const asksForNumber = (purpose: 'cancelar' | 'remarcar') => (list: string) =>
  task(
    `O cliente quer ${purpose} um agendamento, e estes foram encontrados:\n\n${list}\n\nApresente a lista inteira, com os números, os títulos, as datas e os horários exatamente como estão. Pergunte o número do agendamento que ele quer ${purpose} e diga que 0 volta ao menu.`,
  )

/** What a model writes with either calendar, in the order of a conversation. */
export const prompts: Prompts = {
  askDate: () =>
    task(
      `O cliente quer marcar um horário. Pergunte apenas para que dia, no formato DD/MM/AAAA, e dê ${tomorrow()} como exemplo.`,
    ),
  askTime: () =>
    task(
      'O dia está escolhido. Pergunte apenas o horário, no formato HH:mm, e dê 09:00 como exemplo. Termine lembrando que, para sair do agendamento, basta escrever *sair*.',
    ),
  askDetail: label => task(`Para concluir o agendamento, falta um dado do cliente: "${label}". Peça apenas esse dado.`),
  askNoteItself: () =>
    task('O cliente quer incluir uma observação no agendamento. Peça apenas que ele escreva a observação.'),
  notBooked: () =>
    task(
      'Houve um erro, e o agendamento não foi feito. Informe isso ao cliente, peça desculpas e diga que ele pode tentar de novo mais tarde.',
    ),

  appointments: list =>
    task(
      `O cliente quer consultar os agendamentos dele, e estes foram encontrados:\n\n${list}\n\nApresente todos ao cliente, com os títulos, as datas e os horários exatamente como estão. NÃO FAÇA PERGUNTAS.`,
    ),
  whichToCancel: asksForNumber('cancelar'),
  cancelled: () => task('O agendamento que o cliente pediu para cancelar foi cancelado. Informe isso a ele.'),
  whichToMove: asksForNumber('remarcar'),
  moved: () =>
    task(
      'O agendamento do cliente foi remarcado com sucesso para a data e o horário que ele pediu. Confirme isso a ele.',
    ),
}
