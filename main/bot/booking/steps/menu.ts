import { reportFeature } from '../../../whatsapp/status.ts'
import { optionForm } from '../../dialogue/index.ts'
import { type BookingQuestion, type BookingStep, plainNumber } from '../visit.ts'
import { lists } from './existing.ts'
import { leaves } from './leaving.ts'

/** The options by the digit in an answer; of several the first one here counts. A 5 leaves, though no menu names it. */
const options: Record<string, BookingStep> = {
  1: visit => visit.calendar.startsBooking(visit),
  2: visit => lists(visit, 'consultar'),
  3: visit => lists(visit, 'cancelar'),
  4: visit => lists(visit, 'remarcar'),
  5: leaves,
}

export const menu: BookingQuestion = {
  form: optionForm,
  plain: plainNumber,
  async takes(answer, visit) {
    const { booking, calendar, texts, turn } = visit
    const option = Object.keys(options).find(number => answer.includes(number))
    if (!option) return { next: booking, says: texts.notUnderstood }
    const prepared = await calendar.prepares(visit)
    reportFeature(turn.instanceId, 'noCalendar', false)
    return options[option]!({ ...visit, booking: { ...booking, ...prepared } })
  },
}
