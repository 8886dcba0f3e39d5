import { asCalled, tellStaff } from '../../notices/index.ts'
import type { Visit } from '../calendar.ts'
import { shown } from '../rules/dates.ts'
import type { Appointment, Slot } from '../types.ts'

// What the staff hears of a customer's appointments. Nobody waits for it.

export function tellOfBooking(visit: Visit, { dataInicio }: Slot): void {
  const isHeard = visit.calendar.tellsOfBookings(visit.settings)
  if (isHeard) tell(visit, `agendou um horário para o dia ${spoken(dataInicio)}.`)
}

export function tellOfMove(visit: Visit): void {
  if (hearsOfChanges(visit)) tell(visit, 'alterou um agendamento.')
}

export function tellOfCancelling(visit: Visit, { title, start }: Appointment): void {
  const when = start ? `, que estava marcado para ${spoken(start)}` : ''
  if (hearsOfChanges(visit)) tell(visit, `cancelou o agendamento *${title}*${when}.`)
}

/** "05/03/2026 às 14:00" */
const spoken = (start: string): string => shown(start).replace(' ', ' às ')

const hearsOfChanges = ({ settings }: Visit): boolean => settings.AGENDAMENTO_GOOGLE_CALENDAR === 'habilitada'

function tell({ turn }: Visit, news: string): void {
  const { name, number } = asCalled(turn)
  tellStaff(turn.instanceId, `Cliente: ${name}, número: ${number}, ${news}`)
}
