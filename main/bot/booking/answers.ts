import type { Answer, Expected } from '../dialogue/index.ts'
import { entryIn, mayNameTime, plainWords } from '../words/index.ts'
import type { Visit } from './calendar.ts'
import { chosenIn } from './road/hours.ts'
import { hourOf, momentOf, saoPauloToday } from './rules/clock.ts'
import { dayInWords, shown, shownDay, transformarDataEmYMD, validarHora } from './rules/dates.ts'
import type { Booking } from './types.ts'

/** So that a model can tell the date of "sexta", and the hour of "daqui a pouco" or "no mesmo horário". */
export function timesKnown(booking: Booking): string {
  const { data, hora } = booking
  const moved = chosenIn(booking)?.start
  const times = [
    `Hoje é ${dayInWords(saoPauloToday())}, ${hourOf(momentOf(Date.now()))}`,
    moved && `o agendamento que muda está marcado para ${shown(moved)}`,
    hora && `o último horário de que ele falou é ${shownDay(data)} ${hora}`,
  ]
  return times.filter(Boolean).join('; ')
}

/** The day and the hour that a customer has named, as far as he has. */
interface Wish {
  day?: string
  hour?: string
}

/** Models put "às", a comma or a line break between the day and the hour, whatever they are told. */
export function wishFrom(answer: string): Wish {
  const parts = answer.split(/[^\d/:]+/)
  return { day: parts.map(transformarDataEmYMD).find(Boolean), hour: parts.find(validarHora) }
}

/** What a question for an entry of a list expects. `found` knows the entries by other words than their numbers. */
export const entryAsked = (
  tells: string,
  found?: (words: string, booking: Booking) => number | undefined,
): Expected<Booking> => ({
  tells: booking => `${tells}. ${timesKnown(booking)}`,
  plain: (words, booking) => (entryIn(words) ?? found?.(words, booking))?.toString(),
  form: 'o número dela, e depois dele a data (DD/MM/AAAA) e o horário (HH:mm) que ele quer, se já os diz',
})

/** The number that a customer has chosen, and what else he has said: nobody asks him for that again. */
export function choiceIn({ booking, turn }: Visit, { value }: Answer): { number?: number; booking: Booking } {
  const [, number] = /^\D*(\d+)(?![\d/:])/.exec(value) ?? []
  const [named] = /(?<!\d)\d+[/:].*/.exec(value) ?? []
  const { day, hour } = wishFrom(named ?? '')
  // Who has said "sábado às 10h" before, and now "ou segunda", still wants to come at 10.
  const isPart = named && !(day && hour) && mayNameTime(booking.pedido)
  const quando = isPart ? undefined : (named ?? booking.quando)
  const isKnown = entryIn(turn.typedText) !== undefined || booking.pedido.includes(turn.typedText)
  const pedido = isKnown ? booking.pedido : `${booking.pedido}\n${turn.typedText}`
  return { number: number ? Number(number) : undefined, booking: { ...booking, quando, pedido } }
}

const small = new Set(
  [
    'a o um uma e de da do das dos com para pra no na quero queria gostaria fazer pode ser so',
    'an the and of with for i want would like to get just',
    'el la los las un una y del con quiero quisiera hacer solo',
  ].flatMap(words => words.split(' ')),
)

const wordsIn = (text: string): string[] =>
  plainWords(text)
    .split(' ')
    .filter(word => !small.has(word))

/** The number of the entry whose name, or how it alone begins, is all that somebody says: "com a Bia, por favor". */
export function entryCalled(list: { name: string }[], text: string): number | undefined {
  const called = wordsIn(text).join(' ')
  if (!called) return undefined
  const names = list.map(({ name }) => wordsIn(name).join(' '))
  const [begun, ...others] = names.filter(name => name.startsWith(`${called} `))
  const name = names.includes(called) || !begun || others.length > 0 ? called : begun
  return names.indexOf(name) + 1 || undefined
}

/** Whether a text holds a part of any name on a list, so that a model has to tell what is wanted. */
export const isNamedIn = (text: string, list: { name: string }[]): boolean => calledIn(text, list).length > 0

/** Those of a question as well: "Tem vaga com o Wesley?" */
const wordsAskedIn = (text: string): string[] => wordsIn(text.replaceAll('?', ' '))

function calledIn<T extends { name: string }>(text: string, list: T[]): T[] {
  const said = wordsAskedIn(text)
  return list.filter(({ name }) => wordsIn(name).some(word => said.includes(word)))
}

/** Whom a text mentions besides other things. People are seldom called by their whole name: a part does that nobody else bears. */
export function personMentioned<T extends { name: string }>(people: T[], text: string): T | undefined {
  const said = wordsAskedIn(text)
  const called = calledIn(text, people)
  const [only, ...others] =
    called.length === 1 ? called : called.filter(({ name }) => wordsIn(name).every(word => said.includes(word)))
  return others.length === 0 ? only : undefined
}
