import type { ClientDetail } from '../../../../shared/settings.ts'
import type { Expected } from '../../dialogue/index.ts'
import { plainWords } from '../../util/index.ts'
import { timesKnown } from '../answers.ts'
import type { BookingQuestion } from '../calendar.ts'
import type { Booking } from '../types.ts'
import { worded } from '../wording.ts'
import { books } from './books.ts'
import { labelOf, nextQuestion } from './details.ts'
import { slotRefusal } from './refusal.ts'
import { changes, otherTime } from './slot.ts'

/** What needs no model to be found in the customer's words. */
const plain: { [key in ClientDetail]?: Expected<Booking>['plain'] } = {
  /** The name under which he writes, or one that begins or ends with it. */
  nome(words, _booking, { chatName }) {
    const own = plainWords(chatName ?? '').split(' ')
    const isName = /^\p{Lu}\p{L}*( (d[aeo]s?|e|\p{Lu}\p{L}*))*$/u.test(words)
    return isName &&
      plainWords(words)
        .split(' ')
        .some(word => own.includes(word))
      ? words
      : undefined
  },
  email_cliente: words => /(?<![^\s@<])[^\s@<]+@[^\s@]+\.[\p{L}\d]+/u.exec(words)?.[0],
}

/** What is expected where a customer is asked for something of himself. */
export const detailAsked = (key: ClientDetail, label?: string): Expected<Booking> => ({
  tells: (booking, { settings }) =>
    `este dado do cliente: "${label ?? labelOf(settings, key)}". ${timesKnown(booking)}`,
  plain: plain[key],
  form: 'esse dado, com as letras dele',
})

/** Takes one detail; who has none to give is not held up. */
export const detail = (key: ClientDetail): BookingQuestion => ({
  expects: { ...detailAsked(key), or: changes },
  async takes(visit, answer) {
    const { booking } = visit
    if (answer.is === 'other') return otherTime(visit, answer)
    if (answer.is === 'yes') return { next: booking, says: booking.asked }
    // Some write their name in two messages, and it becomes part of a title.
    const value = answer.is === 'no' ? '' : answer.value.replace(/\s+/g, ' ')
    console.log(`${labelOf(visit.settings, key)} extraído: ${value}`)
    return nextQuestion({ ...visit, booking: { ...booking, dadosCliente: { ...booking.dadosCliente, [key]: value } } })
  },
})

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
    if (answer.is === 'yes') return { next: booking, says: await worded(visit, 'askNoteItself') }
    const noted = { ...visit, booking: { ...booking, observação: answer.is === 'no' ? '' : turn.typedText } }
    return (answer.isLate && (await slotRefusal(noted))) || books(noted)
  },
}
