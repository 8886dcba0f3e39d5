import { asCalled, tellStaff } from '../../notices/index.ts'
import { dayAsRead } from '../../util/index.ts'
import type { Visit } from '../calendar.ts'
import { dayOf, hourOf } from '../rules/clock.ts'
import { staffTextsOf } from '../texts/index.ts'
import type { Appointment, Slot } from '../types.ts'

// What the staff hears of a customer's appointments. Nobody waits for it.

const textsFor = ({ turn }: Visit) => staffTextsOf(turn.instanceId)

export function tellOfBooking(visit: Visit, { dataInicio }: Slot): void {
  const isHeard = visit.calendar.tellsOfBookings(visit.settings)
  if (isHeard) tell(visit, textsFor(visit).booked(...timeOf(visit, dataInicio)))
}

export function tellOfMove(visit: Visit): void {
  if (hearsOfChanges(visit)) tell(visit, textsFor(visit).moved)
}

export function tellOfCancelling(visit: Visit, { title, start }: Appointment): void {
  const { cancelled, cancelledAt } = textsFor(visit)
  if (hearsOfChanges(visit)) tell(visit, start ? cancelledAt(title, ...timeOf(visit, start)) : cancelled(title))
}

const timeOf = ({ turn }: Visit, start: string) => [dayAsRead(turn.instanceId, dayOf(start)), hourOf(start)] as const

const hearsOfChanges = ({ settings }: Visit): boolean => settings.AGENDAMENTO_GOOGLE_CALENDAR === 'habilitada'

function tell(visit: Visit, news: string): void {
  const { turn } = visit
  const { name, number } = asCalled(turn)
  tellStaff(turn.instanceId, `${textsFor(visit).customer(name, number)} ${news}`)
}
