import type { Calendar } from '../calendar.ts'
import { asksDay } from '../road/slot.ts'
import { worded } from '../wording.ts'
import { getCredentialsForLicenseEmail, isConfigured } from './account.ts'
import {
  cancelarAgendamento,
  checkEventAvailability,
  consultarAgendamentosCliente,
  createEvent,
  hoursLeft,
} from './appointments.ts'
import { moveEvent } from './move.ts'
import { openingOf } from './opening.ts'
import { askDate, menu, sentences } from './texts.ts'

/** Appointments in the Google Calendar of the account that the owner has selected. */
export const googleCalendar = {
  sentences,
  isReady: instance => isConfigured() && Boolean(getCredentialsForLicenseEmail(instance)?.refreshToken),
  opens: async visit => ({
    next: { ...visit.booking, firstMessageEnviada: true },
    says: await worded(visit, menu),
  }),
  startsBooking: visit => asksDay(visit, askDate(visit.turn.typedText)),

  openingFor: ({ instance }) => openingOf(instance),
  isFree: checkEventAvailability,
  hoursLeft,

  books: createEvent,
  appointmentsOf: consultarAgendamentosCliente,
  cancels: cancelarAgendamento,
  moves: moveEvent,
  tellsOfBookings: ({ AGENDAMENTO_GOOGLE_CALENDAR }) => AGENDAMENTO_GOOGLE_CALENDAR === 'habilitada',
} satisfies Calendar
