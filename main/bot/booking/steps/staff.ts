import { asCalled, tellStaff } from '../../notices/index.ts'
import { dayAsRead } from '../../util/index.ts'
import { dayOf, hourOf } from '../rules/clock.ts'
import { staffTextsOf } from '../texts/index.ts'
import type { Appointment, Slot } from '../types.ts'
import type { Visit } from '../visit.ts'

// The staff hears of a customer's appointments where the owner wants it. Nobody waits for that.

/** Of new appointments at Tavrel the staff hears only while its notices of customers' wishes are on as well. */
export function tellOfBooking(visit: Visit, { dataInicio }: Slot): void {
  const { booking, settings } = visit
  const isWanted = booking.tipoCalendario === 'google' || settings.RESUMO_HABILITADO
  if (isWanted) tell(visit, textsFor(visit).booked(timeOf(visit, dataInicio)))
}

export function tellOfMove(visit: Visit): void {
  tell(visit, textsFor(visit).moved)
}

export function tellOfCancelling(visit: Visit, { title, start }: Appointment): void {
  tell(visit, textsFor(visit).cancelled(title, start ? timeOf(visit, start) : ''))
}

const textsFor = ({ turn }: Visit) => staffTextsOf(turn.instanceId)

const timeOf = (visit: Visit, start: string): string =>
  textsFor(visit).time(dayAsRead(visit.turn.instanceId, dayOf(start)), hourOf(start))

function tell(visit: Visit, news: string): void {
  const { settings, turn } = visit
  if (settings.AGENDAMENTO_GOOGLE_CALENDAR !== 'habilitada') return
  const { name, number } = asCalled(turn)
  void tellStaff(turn.instanceId, `${textsFor(visit).customer(name, number)} ${news}`)
}
