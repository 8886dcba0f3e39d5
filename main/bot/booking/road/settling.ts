import { MINUTE_MS } from '../../../../shared/units.ts'
import { delay, inBackground, persist } from '../../../timing.ts'
import { WorkMap } from '../../chat/index.ts'
import type { Outcome } from '../../dialogue/index.ts'
import { chat } from '../../sending/index.ts'
import { type BookingStep, CalendarClosed, type Visit } from '../calendar.ts'
import { bookings } from '../records.ts'
import type { Appointment, Booking } from '../types.ts'
import { chosenIn } from './hours.ts'
import { slotIn } from './refusal.ts'

type Sign = (visit: Visit, appointments: Appointment[]) => boolean

/** The latest thing that each customer has asked of the calendar, until it is known what has come of it. */
const wishes = new WorkMap<object>()

/**
 * Tells the customer later of a step that the calendar has carried out although its answer got lost: he was asked to write
 * again, and may not. `sign` recognises such a step by his appointments.
 */
export const settled =
  (step: BookingStep, sign: Sign): BookingStep =>
  async visit => {
    const wish = {}
    // Where the dialogue stands until the step is through.
    const { etapa } = bookings.get(visit.turn) ?? visit.booking
    wishes.set(visit.turn, wish)
    const isOpen = () => wishes.get(visit.turn) === wish
    const ends = () => isOpen() && wishes.delete(visit.turn)
    try {
      const outcome = await step(visit)
      ends()
      return outcome
    } catch (error) {
      if (error instanceof CalendarClosed) ends()
      else
        inBackground('O desfecho de um agendamento ficou em aberto', () =>
          tellsLater({ ...visit, booking: { ...visit.booking, etapa } }, step, sign, isOpen).finally(ends),
        )
      throw error
    }
  }

const PAUSES_MS = [2, 5, 15, 60].map(minutes => minutes * MINUTE_MS)

/** Does the step once more as soon as the calendar shows a sign of it: what is done already is only completed. */
async function tellsLater(visit: Visit, step: BookingStep, sign: Sign, isOpen: () => boolean): Promise<void> {
  const { calendar, turn } = visit
  const completes = async (): Promise<Outcome<Booking> | undefined> => {
    const appointments = isOpen() ? await calendar.appointmentsOf(visit) : undefined
    return appointments && isOpen() && sign(visit, appointments) ? step(visit) : undefined
  }
  await delay(MINUTE_MS)
  const outcome = await persist(completes, PAUSES_MS, isOpen)
  if (!outcome) return
  if (bookings.get(turn)?.etapa === visit.booking.etapa) bookings.delete(turn)
  await chat(turn.instanceId, turn.chatId).say(outcome.says ?? '', { isNews: true })
}

/** The customer has an appointment at the time that he has named. */
export const isThen: Sign = (visit, appointments) =>
  appointments.some(({ start }) => start === slotIn(visit).dataInicio)

/** He no longer has the one that he has chosen. */
export const isGone: Sign = ({ booking }, appointments) => appointments.every(({ id }) => id !== chosenIn(booking)?.id)
