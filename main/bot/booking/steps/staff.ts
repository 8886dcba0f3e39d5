import { asCalled, tellStaff } from '../../notices/index.ts'
import { dayAsRead } from '../../util/index.ts'
import type { Visit } from '../calendar.ts'
import { dayOf, hourOf } from '../rules/clock.ts'
import { staffTextsOf } from '../texts/index.ts'
import type { Appointment, Slot } from '../types.ts'

// What the staff hears of a customer's appointments, where the owner wants it. Nobody waits for it.

export function tellOfBooking(visit: Visit, { dataInicio }: Slot): void {
  const { calendar, settings } = visit
  if (calendar.tellsOfBookings(settings)) tell(visit, textsFor(visit).booked(timeOf(visit, dataInicio)))
}

export function tellOfMove(visit: Visit): void {
  if (hearsOfChanges(visit)) tell(visit, textsFor(visit).moved)
}

export function tellOfCancelling(visit: Visit, { title, start }: Appointment): void {
  if (hearsOfChanges(visit)) tell(visit, textsFor(visit).cancelled(title, start ? timeOf(visit, start) : ''))
}

const textsFor = ({ turn }: Visit) => staffTextsOf(turn.instanceId)

const timeOf = (visit: Visit, start: string): string =>
  textsFor(visit).time(dayAsRead(visit.turn.instanceId, dayOf(start)), hourOf(start))

const hearsOfChanges = ({ settings }: Visit): boolean => settings.AGENDAMENTO_GOOGLE_CALENDAR === 'habilitada'

function tell(visit: Visit, news: string): void {
  const { turn } = visit
  const { name, number } = asCalled(turn)
  void tellStaff(turn.instanceId, `${textsFor(visit).customer(name, number)} ${news}`)
}
