import type { Turn } from '../turn.ts'
import type { Visit } from './calendar.ts'
import { saoPauloToday } from './rules/clock.ts'
import { dayInWords, extrairDataDaMensagem, transformarDataEmYMD, validarHora } from './rules/dates.ts'
import { extracted } from './wording.ts'

/** The number that the customer has chosen from a list. */
export function chosenNumber(turn: Turn): number | undefined {
  const number = Number.parseInt(answerOf(turn), 10)
  return Number.isNaN(number) ? undefined : number
}

export const isYes = (turn: Turn): boolean => answerOf(turn) === 'sim'

/** The latest of several messages counts: "esquece", "sair". */
export const isLeaving = (turn: Turn): boolean => answerOf(turn).split('\n').at(-1) === 'sair'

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

const isSpoken = ({ heard }: Turn): boolean => heard.some(({ isVoiceNote }) => isVoiceNote)

/** What a model answers where the customer has asked something else. */
export const QUESTION = 'PERGUNTA'

export const orQuestion = `Se o cliente fez uma pergunta sobre outro assunto, responda apenas ${QUESTION}, sem traduzir.`

/** What a model answers where the customer wants another day or hour than before. */
export const CHANGE = 'MUDAR'

export const orChange = `Se o cliente quer mudar o dia ou o horário do agendamento, responda apenas ${CHANGE}, sem traduzir.`

/** The day and the hour that a customer has named, as far as he has. */
export interface Wish {
  day?: string
  hour?: string
  isQuestion?: boolean
}

/**
 * What the customer has answered where we have asked for a day or an hour. The model sees what he was told: "2" may be the
 * Monday on a list.
 */
export function wishIn(visit: Visit): Promise<Wish> {
  const { etapa, asked } = visit.booking
  const wanted = etapa.endsWith('hora') ? 'a que horas quer vir' : 'que dia prefere'
  return readWish(visit, visit.turn.typedText, `Dissemos ao cliente:\n\n${asked}\n\nEle diz ${wanted}`)
}

/** Reads the forms that we ask for as they stand; a model reads "quinta às três". */
export async function readWish(visit: Visit, message: string, situation: string): Promise<Wish> {
  const text = message.trim()
  if (validarHora(text)) return { hour: text }
  const typed = extrairDataDaMensagem(text)
  const isAlone = typed && !/\d/.test(text.replace(typed, ''))
  if (isAlone) return { day: transformarDataEmYMD(typed) }
  const answer = (await extracted(visit, wishGiven(text, situation))) ?? ''
  return { ...wishFrom(answer), isQuestion: answer === QUESTION }
}

/** Models put "às", a comma or a line break between the day and the hour, whatever they are told. */
export function wishFrom(answer: string): Wish {
  const parts = answer.split(/[^\d/:]+/)
  return { day: parts.map(transformarDataEmYMD).find(Boolean), hour: parts.find(validarHora) }
}

const wishGiven = (message: string, situation: string): string =>
  `Você é o assistente de agendamento. Hoje é ${dayInWords(saoPauloToday())}. ${situation}: "${message}". Extraia a data no formato DD/MM/AAAA e o horário no formato HH:mm; de 1 a 6 horas é à tarde, se ele não diz outra coisa. Responda apenas com o que o cliente informou: a data, o horário ou os dois, nessa ordem. Se não informou nenhum deles, responda apenas "não". ${orQuestion}`

/** What the customer has answered, as typed. When it was said, a model takes it out of the words around it. */
export async function answerIn(visit: Visit, label: string): Promise<string> {
  const answer = visit.turn.typedText.trim()
  return isSpoken(visit.turn) ? ((await extracted(visit, valueGiven(label, answer))) ?? answer) : answer
}

export const valueGiven = (label: string, message: string): string =>
  `Você é o assistente de agendamento. Durante o agendamento, o cliente enviou esta mensagem sobre o campo "${label}": "${message}". Extraia o valor desse campo, com as letras do cliente, e responda apenas com ele.`
