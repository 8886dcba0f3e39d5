import type { ClientDetail } from '../../../../shared/settings.ts'
import type { Outcome } from '../../dialogue/index.ts'
import { CHANGE, isYes, orChange, orQuestion, QUESTION, valueGiven } from '../answers.ts'
import type { BookingStep, Visit } from '../calendar.ts'
import { texts } from '../texts.ts'
import type { Booking, Slot } from '../types.ts'
import { extracted, worded } from '../wording.ts'
import { labelOf, nextQuestion } from './details.ts'
import { asksHour } from './hours.ts'
import { startsPause } from './pause.ts'
import { slotIn } from './refusal.ts'
import { otherTime } from './slot.ts'
import { tellOfBooking } from './staff.ts'

/** Takes one detail from the customer's words. */
export function detail(key: ClientDetail): BookingStep {
  return async visit => {
    const { booking, turn } = visit
    const value = await extracted(
      visit,
      `${valueGiven(labelOf(visit, key), turn.typedText.trim())} ${orChange} ${orQuestion}`,
    )
    if (value === QUESTION) return undefined
    if (value === CHANGE) return otherTime(visit)
    if (!value) return { next: booking, says: texts.failed }
    console.log(`${labelOf(visit, key)} extraído: ${value}`)
    const dadosCliente = { ...booking.dadosCliente, [key]: value }
    return nextQuestion({ ...visit, booking: { ...booking, dadosCliente } })
  }
}

/** Takes what the customer wants to add, if anything, and books. */
export async function note(visit: Visit): Promise<Outcome<Booking> | undefined> {
  const { calendar, booking, turn } = visit
  // Many say first that there is something to add.
  if (isYes(turn)) return { next: booking, says: await worded(visit, calendar.sentences.askNoteItself()) }
  const answer = await extracted(visit, whetherNoted(turn.typedText.trim()))
  if (answer === QUESTION) return undefined
  if (answer === CHANGE) return otherTime(visit)
  // The customer's own words, whatever a model makes of them.
  const observação = answer === NOTHING_TO_ADD ? '' : turn.typedText
  const noted: Visit = { ...visit, booking: { ...booking, observação } }
  const slot = slotIn(noted)
  const result = await calendar.books(noted, slot)
  if (result === 'taken') return asksHour(noted, calendar.sentences.taken(booking.hora))
  if (result === 'refused') return { next: 'end', says: await worded(noted, calendar.sentences.notBooked()) }
  return booked(noted, slot, result.meetLink)
}

const NOTHING_TO_ADD = 'NEGATIVO'

const whetherNoted = (message: string): string =>
  `Você é o assistente de agendamento. Perguntamos ao cliente se ele deseja incluir uma observação no agendamento, e ele respondeu: "${message}". Se for uma recusa, responda apenas ${NOTHING_TO_ADD}, literalmente, em maiúsculas e sem traduzir, qualquer que seja o idioma. Se houver uma observação, responda apenas com ela. ${orChange} ${orQuestion}`

/** The appointment stands: from here on nothing may fail, or the customer would book it again. */
async function booked(visit: Visit, slot: Slot, meetLink?: string): Promise<Outcome<Booking>> {
  const { booking, calendar, settings, turn } = visit
  startsPause(turn.chatId, settings)
  tellOfBooking(visit, slot)
  const confirmation = calendar.sentences.booked(slot.dataInicio, booking.observação, meetLink)
  return { next: 'end', says: await worded(visit, confirmation) }
}
