import { bookingAccount } from '../../../shared/booking.ts'
import { reportCalendar } from '../../whatsapp/status.ts'
import type { Outcome } from '../dialogue/index.ts'
import { callStaff } from '../notices/index.ts'
import type { CalendarClosed, Visit } from './calendar.ts'
import { staffTextsOf } from './texts/index.ts'
import type { Booking } from './types.ts'
import { worded } from './wording.ts'

const report = ({ settings, turn }: Visit, isOpen: boolean): void =>
  reportCalendar(turn.instanceId, bookingAccount(settings), isOpen)

export const calendarIsOpen = (visit: Visit): void => report(visit, true)

/** Ends the dialogue of a customer who cannot book here, and has the shop see to him and to its calendar. */
export async function leavesToStaff(visit: Visit, { reason }: CalendarClosed): Promise<Outcome<Booking>> {
  report(visit, false)
  const account = bookingAccount(visit.settings)
  const { waits, closed, noCalendar, reasons } = staffTextsOf(visit.turn.instanceId)
  const news = `${waits} ${account ? closed(account) : noCalendar} ${reasons[reason]}`
  const owes = await callStaff(visit.turn, news)
  return { next: 'end', says: await worded(visit, owes ? 'unavailable' : 'closed'), owes }
}

/** Few send their message again when the calendar was away: the staff sees to the others. */
export async function givesUpWaiting(visit: Visit): Promise<Outcome<Booking> | undefined> {
  const owes = await callStaff(visit.turn, staffTextsOf(visit.turn.instanceId).waits)
  return owes ? { next: 'end', says: await worded(visit, 'unavailable'), owes } : undefined
}
