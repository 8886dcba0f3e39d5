import type { Calendar } from '../calendar.ts'
import {
  alterarAgendamento,
  cancelarAgendamento2,
  consultarAgendamentosCliente2,
  criarAgendamento,
} from './appointments.ts'
import { checkEventAvailability2, choiceOf } from './availability.ts'
import { findBusiness } from './business.ts'
import { startsBooking } from './choice.ts'
import { openingOf } from './opening.ts'

export { mode, service, staff } from './choice.ts'
export type { TavrelAppointment, TavrelBusiness, TavrelService, TavrelStaff } from './records.ts'
export { customerEmail, customerName, customerPassword } from './registration.ts'

/** Appointments at Tavrel, with the business of the account that the owner has selected. */
export const tavrelCalendar: Calendar = {
  menu: 'tavrelMenu',
  prepares: async ({ settings }) => ({ negocio: await findBusiness(settings) }),
  startsBooking,
  openingFor: visit => openingOf(visit.booking.negocio!, choiceOf(visit).staff_id),
  isFree: checkEventAvailability2,
  books: criarAgendamento,
  appointmentsOf: consultarAgendamentosCliente2,
  cancels: cancelarAgendamento2,
  moves: alterarAgendamento,
}
