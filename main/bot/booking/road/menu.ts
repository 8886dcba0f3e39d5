import type { Outcome } from '../../dialogue/index.ts'
import { answerOf, orQuestion, QUESTION } from '../answers.ts'
import type { BookingStep, Visit } from '../calendar.ts'
import { texts } from '../texts.ts'
import type { Booking } from '../types.ts'
import { extracted, worded } from '../wording.ts'
import { lists } from './existing.ts'

interface Option {
  number: string
  /** What a model may answer in place of the number. */
  phrase: string
  leads: BookingStep
}

/** Ends the booking at any time. */
export const leaves = async (visit: Visit): Promise<Outcome<Booking>> => ({
  next: 'end',
  says: await worded(visit, texts.left),
})

const options: Option[] = [
  { number: '1', phrase: 'novo agendamento', leads: visit => visit.calendar.startsBooking(visit) },
  { number: '2', phrase: 'consultar', leads: visit => lists(visit, 'consultar') },
  { number: '3', phrase: 'cancelar', leads: visit => lists(visit, 'cancelar') },
  { number: '4', phrase: 'reagendar', leads: visit => lists(visit, 'remarcar') },
  { number: '5', phrase: 'sair', leads: leaves },
]

/** Opens with the menu and takes the customer's choice from then on. */
export async function menu(visit: Visit): Promise<Outcome<Booking> | undefined> {
  const { booking, calendar } = visit
  if (!booking.firstMessageEnviada) return calendar.opens(visit)
  const choice = await choiceIn(visit)
  if (choice === QUESTION) return undefined
  const option = options.find(({ number, phrase }) => choice.includes(number) || choice.includes(phrase))
  return option ? option.leads(visit) : { next: booking, says: await worded(visit, texts.notUnderstood) }
}

/** Digits as they stand; a model puts everything else into a number. */
async function choiceIn(visit: Visit): Promise<string> {
  const answer = answerOf(visit.turn).trim()
  return /^\d+$/.test(answer) ? answer : ((await extracted(visit, intention(answer))) ?? '')
}

const intention = (message: string): string =>
  `Você é o assistente de agendamento. O cliente respondeu ao menu com esta mensagem: "${message}". Analise a intenção dele e responda apenas com o número da opção:
1 - fazer um novo agendamento
2 - consultar os agendamentos
3 - cancelar um agendamento
4 - reagendar um agendamento
5 - sair
0 - nenhuma delas
${orQuestion}`
