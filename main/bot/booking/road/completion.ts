import type { Outcome } from '../../dialogue/index.ts'
import type { Visit } from '../calendar.ts'
import { shownStart } from '../rules/clock.ts'
import { texts } from '../texts.ts'
import type { Booking, Slot } from '../types.ts'
import { extracted, worded } from '../wording.ts'
import { startsPause } from './pause.ts'
import { slotAt } from './slot.ts'
import { tellOfBooking } from './staff.ts'

/** Takes what the customer wants to add, if anything, and books. */
export async function note(visit: Visit): Promise<Outcome<Booking>> {
  const { calendar, booking } = visit
  const noted: Visit = { ...visit, booking: { ...booking, observação: await noteIn(visit) } }
  const slot = slotAt(noted, booking.data, booking.hora)
  const result = await calendar.books(noted, slot)
  if (result === 'taken') {
    const says = await worded(noted, calendar.sentences.taken(slot.time, []))
    return { next: { ...noted.booking, etapa: 'hora' }, says }
  }
  if (result === 'refused') return { next: 'end', says: await worded(noted, calendar.sentences.notBooked()) }
  return booked(noted, slot, result.meetLink)
}

const NOTHING_TO_ADD = 'NEGATIVO'

/** The customer's own words, or nothing where a model reads a refusal in them. */
async function noteIn(visit: Visit): Promise<string> {
  const { typedText } = visit.turn
  return (await extracted(visit, whetherNoted(typedText.trim()))) === NOTHING_TO_ADD ? '' : typedText
}

const whetherNoted = (message: string): string =>
  `Você é o assistente de agendamento. Perguntamos ao cliente se ele deseja incluir uma observação no agendamento, e ele respondeu: "${message}". Se for uma recusa, responda apenas ${NOTHING_TO_ADD}, literalmente, em maiúsculas e sem traduzir, qualquer que seja o idioma. Se houver uma observação, responda apenas com ela.`

/** The appointment stands: from here on nothing may fail, or the customer would book it again. */
async function booked(visit: Visit, slot: Slot, meetLink?: string): Promise<Outcome<Booking>> {
  const { booking, calendar, instance, turn } = visit
  const [date, time] = shownStart(slot.dataInicio).split(' ') as [string, string]
  startsPause(turn.chatId, instance)
  tellOfBooking(visit, slot)
  const confirmation = calendar.sentences.booked({ date, time, note: booking.observação, meetLink })
  return { next: 'end', says: await worded(visit, confirmation, texts.booked) }
}
