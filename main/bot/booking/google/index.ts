import type { Calendar } from '../calendar.ts'
import { exampleDay, worded } from '../wording.ts'
import { accessTo } from './account.ts'
import {
  cancelarAgendamento,
  checkEventAvailability,
  consultarAgendamentosCliente,
  createEvent,
} from './appointments.ts'
import { createEventAlteracao } from './move.ts'
import { openingOf } from './opening.ts'

export type { GoogleEvent } from './events.ts'

/** Appointments in the Google Calendar of the account that the owner has selected. */
export const googleCalendar = {
  menu: 'googleMenu',
  async prepares({ settings }) {
    // Nobody has to name a day before he hears that there is no calendar.
    await accessTo(settings)
    return {}
  },
  startsBooking: async visit => ({
    next: { ...visit.booking, etapa: 'data' },
    says: await worded(visit, visit.texts.askDate(exampleDay(visit))),
  }),
  openingFor: ({ settings }) => openingOf(settings),
  isFree: checkEventAvailability,
  books: createEvent,
  appointmentsOf: consultarAgendamentosCliente,
  cancels: cancelarAgendamento,
  moves: createEventAlteracao,
} satisfies Calendar
