import { expectCustomer, leftOverOf } from '../../chat/index.ts'
import type { Outcome } from '../../dialogue/index.ts'
import { dayAsRead } from '../../util/index.ts'
import { CalendarClosed, type Visit } from '../calendar.ts'
import type { Booking, Slot } from '../types.ts'
import { worded } from '../wording.ts'
import { asksHour } from './hours.ts'
import { startsPause } from './pause.ts'
import { slotIn } from './refusal.ts'
import { isThen, settled } from './settling.ts'
import { tellOfBooking } from './staff.ts'

/** Books what the customer has chosen. */
export const books = settled(async visit => {
  const { booking, calendar } = visit
  const slot = slotIn(visit)
  const result = await calendar.books(visit, slot)
  if (result === 'taken') return asksHour(visit, 'taken', booking.hora)
  if (result === 'refused') return notBooked(visit)
  return booked(visit, slot, result.meetLink)
}, isThen)

const notBooked = async (visit: Visit): Promise<Outcome<Booking>> => ({
  next: 'end',
  says: await worded(visit, 'notBooked'),
})

/** The appointment stands: from here on nothing may fail, or the customer would book it again. */
async function booked(visit: Visit, slot: Slot, meetLink?: string): Promise<Outcome<Booking>> {
  const { booking, settings, texts, turn } = visit
  startsPause(turn.chatId, settings)
  expectCustomer(turn, Date.parse(slot.dataFim))
  tellOfBooking(visit, slot)
  const { data, hora, observação, temOutros } = booking
  const facts = { day: dayAsRead(turn.instanceId, data), hour: hora, note: observação, meetLink }
  const says = await worded(visit, 'booked', facts)
  return { next: 'end', says: temOutros ? `${says}\n\n${texts.onlyFirst}` : says }
}

/** What a customer has answered to the last question while no model could read it: it is a note as it stands. */
export const unreadNote = ({ turn }: Visit): string =>
  [...new Set(leftOverOf(turn).map(({ words }) => words))].join('\n')

const MOST_ATTEMPTS = 6

/**
 * Books for a customer who has left the last question open: he has read that this happens. While the calendar is away, it is
 * tried again after each further silence, of which he hears nothing.
 */
export async function booksInSilence(visit: Visit): Promise<Outcome<Booking>> {
  const { booking } = visit
  const tentativas = (booking.tentativas ?? 0) + 1
  const isOver = Date.parse(slotIn(visit).dataInicio) < Date.now()
  if (isOver || tentativas > MOST_ATTEMPTS) return notBooked(visit)
  try {
    const outcome = await books({ ...visit, booking: { ...booking, observação: unreadNote(visit) } })
    // "Devido à falta de interação" would sound as if the appointment were lost again.
    return { ...outcome, leavesAlone: true }
  } catch (error) {
    if (error instanceof CalendarClosed) throw error
    console.error('❌ O horário ainda não foi marcado:', error)
    return { next: { ...booking, tentativas } }
  }
}
