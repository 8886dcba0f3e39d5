import { hidesNumber } from '../../../../shared/phone-numbers.ts'
import { config } from '../../../config.ts'
import { type Calendar, CalendarClosed, type Visit } from '../calendar.ts'
import { calendarIsOpen } from '../closed.ts'
import { opensAt } from '../rules/opening.ts'
import type { Booking } from '../types.ts'
import { consultarAgendamentosCliente2 } from './appointments.ts'
import { checkEventAvailability2, choiceOf, hoursLeft } from './availability.ts'
import { alterarAgendamento, cancelarAgendamento2, criarAgendamento } from './changes.ts'
import { colleaguesOf, nameOf, startsBooking } from './choice.ts'
import { findBusiness } from './look-ups.ts'
import { openingOf } from './opening.ts'
import { tavrelPrompts } from './prompts.ts'

export { changesService, mode, OTHER_SERVICE, otherServiceAsked, service, staff } from './choice.ts'
export type { TavrelAppointment, TavrelBusiness, TavrelService } from './records.ts'
export { customerEmail, customerName, customerPassword, customerPhone } from './registration.ts'

/** Appointments at Tavrel, with the business of the account that the owner has selected. */
export const tavrelCalendar: Calendar = {
  prompts: tavrelPrompts,
  menu: 'tavrelMenu',
  prepares,
  startsBooking,
  nameOf,
  colleaguesOf,

  openingFor: visit => openingOf(visit.booking.negocio!, choiceOf(visit).staff_id),
  isFree: checkEventAvailability2,
  hoursLeft,

  books: criarAgendamento,
  // A telephone that somebody types may be another customer's.
  hides: ({ texts, turn }) => (hidesNumber(turn.chatId) ? texts.hiddenNumber(config.PEXARO_BOOKING_URL) : undefined),
  appointmentsOf: consultarAgendamentosCliente2,
  cancels: cancelarAgendamento2,
  moves: alterarAgendamento,
  tellsOfBookings: ({ AGENDAMENTO_GOOGLE_CALENDAR, RESUMO_HABILITADO }) =>
    AGENDAMENTO_GOOGLE_CALENDAR === 'habilitada' && RESUMO_HABILITADO,
}

/** Looks the business up. */
async function prepares(visit: Visit): Promise<Partial<Booking>> {
  const account = visit.settings.CONTA_TAVREL_SELECIONADA
  if (!config.PEXARO_BOOKING_URL) throw new CalendarClosed('unknownAddress')
  if (!account) throw new CalendarClosed('noTavrelAccount')
  const negocio = await findBusiness(account)
  if (!negocio) throw new CalendarClosed('noBusiness')
  calendarIsOpen(visit)
  return { negocio, abre: opensAt(negocio.funcionariosDoMasterTavrel.map(({ id }) => openingOf(negocio, id))) }
}
