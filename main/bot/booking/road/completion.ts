import type { ClientDetail } from '../../../../shared/settings.ts'
import type { Expected } from '../../dialogue/index.ts'
import { plainWords } from '../../words/index.ts'
import { timesKnown } from '../answers.ts'
import type { BookingQuestion } from '../calendar.ts'
import type { Booking } from '../types.ts'
import { worded } from '../wording.ts'
import { books, unreadNote } from './books.ts'
import { labelOf, nextQuestion } from './details.ts'
import { slotRefusal } from './refusal.ts'
import { changes, otherTime } from './slot.ts'

const addressIn = (words: string): string | undefined => /(?<![^\s@<])[^\s@<]+@[^\s@]+\.[\p{L}\d]+/u.exec(words)?.[0]

/** What needs no model to be found in the customer's words. */
const plain: { [key in ClientDetail]?: Expected<Booking>['plain'] } = {
  /** The name under which he writes, a part of it, or one that begins or ends with it. */
  nome(words, _booking, { chatName }) {
    const own = plainWords(chatName ?? '').split(' ')
    const said = plainWords(words).split(' ')
    const isOwn = (word: string) => own.includes(word)
    const isName = /^\p{Lu}\p{L}*( (d[aeo]s?|e|\p{Lu}\p{L}*))*$/u.test(words)
    return said.every(isOwn) || (isName && said.some(isOwn)) ? words : undefined
  },
  email_cliente: addressIn,
}

/** So that "sou eu mesma" is a name. */
const asInWhatsApp = ({ chatName }: Booking): string => (chatName ? ` (no WhatsApp, ele se chama "${chatName}")` : '')

/** What is expected where a customer is asked for something of himself. */
export const detailAsked = (key: ClientDetail, label?: string): Expected<Booking> => ({
  tells: (booking, { settings }) => {
    const known = key === 'nome' ? asInWhatsApp(booking) : ''
    return `este dado do cliente: "${label ?? labelOf(settings, key)}"${known}. ${timesKnown(booking)}`
  },
  plain: plain[key],
  // Many say it: "maria silva 45 arroba gmail ponto com".
  form: key === 'email_cliente' ? 'o endereço inteiro, escrito como ana@exemplo.com' : 'esse dado, com as letras dele',
})

/** Takes one detail; who has none to give is not held up. */
export const detail = (key: ClientDetail): BookingQuestion => ({
  expects: { ...detailAsked(key), or: changes },
  async takes(visit, answer) {
    const { booking, texts } = visit
    if (answer.is === 'other') return otherTime(visit, answer)
    if (answer.is === 'yes') return { next: booking, says: booking.asked }
    // No invitation reaches "ana@gmail".
    const isCutOff = key === 'email_cliente' && answer.value.includes('@') && !addressIn(answer.value)
    if (isCutOff) return { next: booking, says: texts.invalidEmail, isRemark: true }
    // Some write their name in two messages, and it becomes part of a title.
    const value = answer.is === 'no' ? '' : answer.value.replace(/\s+/g, ' ')
    console.log(`${labelOf(visit.settings, key)} extraído: ${value}`)
    return nextQuestion({ ...visit, booking: { ...booking, dadosCliente: { ...booking.dadosCliente, [key]: value } } })
  },
})

/** "Pode marcar", "isso mesmo": that is a yes to the appointment, and not to a note. */
const hasAll = (words: string): boolean =>
  /(^| )(isso|bora|ahead|(confirm|marc|agend|fech|reserv|book)\w*)( |$)/.test(plainWords(words))

/** Takes what the customer wants to add, if anything, and books. */
export const note: BookingQuestion = {
  expects: {
    tells: booking => `o que anotar no agendamento dele: um pedido, um aviso, um cuidado. ${timesKnown(booking)}`,
    or: changes,
  },
  async takes(visit, answer) {
    const { booking, turn } = visit
    if (answer.is === 'other') return otherTime(visit, answer)
    // Many say first that there is something to add.
    const hasNone = answer.is === 'no' || (answer.is === 'yes' && hasAll(turn.typedText))
    if (answer.is === 'yes' && !hasNone) return { next: booking, says: await worded(visit, 'askNoteItself') }
    const observação = hasNone ? unreadNote(visit) : turn.typedText
    const noted = { ...visit, booking: { ...booking, observação } }
    return (answer.isLate && (await slotRefusal(noted))) || books(noted)
  },
}
