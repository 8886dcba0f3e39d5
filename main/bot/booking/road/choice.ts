import type { Outcome } from '../../dialogue/index.ts'
import { entryIn, yesOrNoIn } from '../../words/index.ts'
import { timesKnown } from '../answers.ts'
import type { BookingQuestion, Visit } from '../calendar.ts'
import { dayOf } from '../rules/clock.ts'
import type { Appointment, Booking } from '../types.ts'
import { titled, worded } from '../wording.ts'
import { chosenIn } from './hours.ts'
import { leaves } from './leaving.ts'
import type { Purpose } from './list.ts'
import { backToMenu } from './menu.ts'
import { asksDay } from './slot.ts'

/** What people say for a yes where it is about this: "pode cancelar". */
export const verbs: Record<Purpose, RegExp> = {
  cancelar: /(?<!\p{L})(canc[eé]l|desmarc)\p{L}*/giu,
  remarcar: /(?<!\p{L})(mud|remarc|reag[eé]nd|alter|troc|move|chang|c[aá]mbi|mu[eé]v|rec[oó]rr)\p{L}*/giu,
}

export const agreed = (words: string, purpose: Purpose): string | undefined =>
  yesOrNoIn(words.replace(verbs[purpose], 'sim')) === 'yes' ? 'sim' : undefined

const SEVERAL = 'VARIOS'

/** Takes the number of an appointment; 0 leads back to the menu. */
const choice = (
  purpose: Purpose,
  leads: (visit: Visit, chosen: Appointment) => Promise<Outcome<Booking>>,
): BookingQuestion => ({
  expects: {
    tells: booking => `qual dos agendamentos ele quer ${purpose}. ${timesKnown(booking)}`,
    plain: words => entryIn(words)?.toString() ?? agreed(words, purpose),
    form: 'o número dele na lista',
    // Whose two children are ill believes otherwise that both lessons are cancelled.
    or: { [SEVERAL]: `ele quer ${purpose} mais de um deles` },
  },
  async takes(visit, answer) {
    const { booking, texts } = visit
    if (answer.is === 'no') return leaves(visit)
    if (answer.value === SEVERAL) return { next: booking, says: texts.oneByOne, isRemark: true }
    // Who has only one appointment means that one.
    const isOnly = agreed(answer.value, purpose) && booking.agendamentosGeral.length === 1
    const number = isOnly ? 1 : entryIn(answer.value)
    if (number === 0) return backToMenu(visit)
    const next: Booking = { ...booking, escolhasUsuarios: number }
    const chosen = chosenIn(next)
    return chosen
      ? leads({ ...visit, booking: next }, chosen)
      : { next: booking, says: await notListed(visit), isRemark: true }
  },
  again: notListed,
})

const notListed = (visit: Visit): Promise<string> => worded(visit, 'invalidChoice')

export const asksToCancel = (visit: Visit, chosen: Appointment): Promise<string> =>
  worded(visit, 'confirmCancelling', titled(visit, chosen))

export const chooseToCancel = choice('cancelar', async (visit, chosen) => ({
  next: { ...visit.booking, etapa: 'cancelar-confirmacao' },
  says: await asksToCancel(visit, chosen),
}))

export const chooseToMove = choice('remarcar', (visit, chosen) => {
  // Who names only an hour stays on the same day.
  const data = chosen.start ? dayOf(chosen.start) : ''
  return asksDay({ ...visit, booking: { ...visit.booking, data } }, 'askNewDate', titled(visit, chosen))
})
