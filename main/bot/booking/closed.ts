import { bookingAccount } from '../../../shared/booking.ts'
import { reportCalendar } from '../../whatsapp/notices.ts'
import type { Outcome } from '../dialogue/index.ts'
import { callStaff } from '../notices/index.ts'
import type { CalendarClosed, Visit } from './calendar.ts'
import type { Booking } from './types.ts'
import { worded } from './wording.ts'

const report = ({ settings, turn }: Visit, isOpen: boolean): void =>
  reportCalendar(turn.instanceId, bookingAccount(settings), isOpen)

export const calendarIsOpen = (visit: Visit): void => report(visit, true)

/** Ends the dialogue of a customer who cannot book here, and has the shop see to him and to its calendar. */
export async function leavesToStaff(visit: Visit, { message }: CalendarClosed): Promise<Outcome<Booking>> {
  report(visit, false)
  const account = bookingAccount(visit.settings)
  const calendar = account
    ? `A agenda da conta ${account} não recebe agendamentos`
    : 'Não há agenda para os agendamentos'
  const owes = await callStaff(
    visit.turn,
    `Um cliente quer marcar ou mudar um horário e espera por vocês. ${calendar}: ${message}`,
  )
  return { next: 'end', says: await worded(visit, owes ? 'unavailable' : 'closed'), owes }
}
