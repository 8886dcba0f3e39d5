import { config } from '../../../config.ts'
import type { Outcome } from '../../dialogue/index.ts'
import type { Calendar, Visit } from '../calendar.ts'
import { texts } from '../texts.ts'
import type { Booking } from '../types.ts'
import { worded } from '../wording.ts'
import {
  alterarAgendamento,
  cancelarAgendamento2,
  checkEventAvailability2,
  choiceOf,
  consultarAgendamentosCliente2,
  criarAgendamento,
  hoursLeft,
} from './appointments.ts'
import { startsBooking } from './choice.ts'
import { findBusiness } from './look-ups.ts'
import { openingOf } from './opening.ts'
import { questions, sentences } from './texts.ts'

export { mode, service, staff } from './choice.ts'
export type { TavrelAppointment, TavrelBusiness, TavrelService } from './records.ts'
export { customerEmail, customerName, customerPassword } from './registration.ts'

/** Appointments at Tavrel, with the business of the account that the owner has selected. */
export const tavrelCalendar: Calendar = {
  sentences,
  isReady: ({ CONTA_TAVREL_SELECIONADA }) => Boolean(config.PEXARO_BOOKING_URL && CONTA_TAVREL_SELECIONADA),
  opens,
  startsBooking,

  openingFor: visit => openingOf(visit.booking.negocio!, choiceOf(visit).staff_id),
  isFree: checkEventAvailability2,
  hoursLeft,

  books: criarAgendamento,
  appointmentsOf: consultarAgendamentosCliente2,
  cancels: cancelarAgendamento2,
  moves: alterarAgendamento,
  tellsOfBookings: ({ AGENDAMENTO_GOOGLE_CALENDAR, RESUMO_HABILITADO }) =>
    AGENDAMENTO_GOOGLE_CALENDAR === 'habilitada' && RESUMO_HABILITADO,
}

/** Shows the menu, and learns of the business what the whole dialogue needs. */
async function opens(visit: Visit): Promise<Outcome<Booking>> {
  const { booking, calendar, instance } = visit
  if (!calendar.isReady(instance)) return { next: 'end', says: await worded(visit, texts.unavailable) }
  const account = instance.CONTA_TAVREL_SELECIONADA
  const [negocio, says] = await Promise.all([findBusiness(account), worded(visit, questions.menu())])
  if (negocio) return { next: { ...booking, firstMessageEnviada: true, negocio }, says }
  console.error(`❌ O Quendra não conhece nenhum negócio da conta "${account}". Revise a configuração da conta.`)
  return { next: 'end', says: await worded(visit, questions.noBusiness()) }
}
