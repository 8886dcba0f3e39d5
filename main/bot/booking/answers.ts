import type { Turn } from '../turn.ts'
import type { Visit } from './calendar.ts'
import { extrairDataDaMensagem, validarData, validarHora } from './rules/dates.ts'
import { extracted } from './wording.ts'

/** The number that the customer has chosen from a list. */
export function chosenNumber(turn: Turn): number | undefined {
  const number = Number.parseInt(answerOf(turn), 10)
  return Number.isNaN(number) ? undefined : number
}

export const isYes = (turn: Turn): boolean => answerOf(turn) === 'sim'

export const isLeaving = (turn: Turn): boolean => answerOf(turn) === 'sair'

/** How people say the numbers from 0 on. */
const numbers = [
  ['zero'],
  ['um', 'uma', 'primeiro', 'primeira'],
  ['dois', 'duas', 'segundo', 'segunda'],
  ['três', 'tres', 'terceiro', 'terceira'],
  ['quatro', 'quarto', 'quarta'],
  ['cinco', 'quinto', 'quinta'],
  ['seis', 'sexto', 'sexta'],
  ['sete', 'sétimo', 'sétima'],
  ['oito', 'oitavo', 'oitava'],
  ['nove', 'nono', 'nona'],
  ['dez', 'décimo', 'décima'],
]

/** What the customer has answered, in lower case. A transcript says "Sim." and "O segundo." where others type. */
export function answerOf(turn: Turn): string {
  if (!isSpoken(turn)) return turn.text
  const answer = turn.text.trim().replace(/(?<![.!?…])[.!?…]+$/, '')
  const word = answer.replace(/^(?:a |o )?(?:opção |número )?|(?: opção)?(?:,? por favor)?$/g, '')
  const number = numbers.findIndex(forms => forms.includes(word))
  if (number >= 0) return String(number)
  return /^\d+$/.test(word) ? word : answer
}

const isSpoken = ({ messages }: Turn): boolean =>
  messages.some(message => typeof message !== 'string' && message.category === 'audio')

/**
 * The date that the customer has given, "DD/MM/YYYY"; one that does not exist counts as none. A typed one that has to be
 * alone stands among no other words.
 */
export async function dateIn(visit: Visit, { isAlone = false } = {}): Promise<string | undefined> {
  const { turn } = visit
  const text = isSpoken(turn) ? ((await extracted(visit, spokenDate(turn.typedText))) ?? '') : turn.text.trim()
  const date = isAlone ? text : (extrairDataDaMensagem(text) ?? '')
  return validarData(date) ? date : undefined
}

const today = new Intl.DateTimeFormat('pt-BR', { dateStyle: 'full', timeZone: 'America/Sao_Paulo' })

const spokenDate = (message: string): string =>
  `Você é o assistente de agendamento. Hoje é ${today.format()}. O cliente disse por áudio em que data deseja o agendamento: "${message}". Escreva essa data no formato DD/MM/AAAA e responda apenas com ela. Se nenhuma data foi dita, responda apenas "não".`

/** The time that the customer has given, "HH:MM", as a model reads it. */
export async function timeIn(visit: Visit): Promise<string | undefined> {
  const time = await extracted(visit, timeGiven(visit.turn.typedText.trim()))
  return time && validarHora(time) ? time : undefined
}

const timeGiven = (message: string): string =>
  `Você é o assistente de agendamento. Durante o agendamento, o cliente enviou esta mensagem com o horário: "${message}". Extraia o horário no formato HH:mm e responda apenas com ele.`

/** What the customer has answered, as typed. When it was said, a model takes it out of the words around it. */
export async function answerIn(visit: Visit, label: string): Promise<string> {
  const answer = visit.turn.typedText.trim()
  return isSpoken(visit.turn) ? ((await extracted(visit, valueGiven(label, answer))) ?? answer) : answer
}

export const valueGiven = (label: string, message: string): string =>
  `Você é o assistente de agendamento. Durante o agendamento, o cliente enviou esta mensagem sobre o campo "${label}": "${message}". Extraia o valor desse campo, com as letras do cliente, e responda apenas com ele.`
