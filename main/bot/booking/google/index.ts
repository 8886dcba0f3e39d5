import type { Calendar } from '../calendar.ts'
import { asksDay } from '../road/slot.ts'
import { opensAt } from '../rules/opening.ts'
import {
  cancelarAgendamento,
  checkAccess,
  checkEventAvailability,
  consultarAgendamentosCliente,
  createEvent,
  hoursLeft,
} from './appointments.ts'
import { moveEvent } from './move.ts'
import { openingOf } from './opening.ts'
import { googlePrompts } from './prompts.ts'

export type { GoogleEvent } from './events.ts'

/** Appointments in the Google Calendar of the account that the owner has selected. */
export const googleCalendar = {
  prompts: googlePrompts,
  menu: 'googleMenu',
  prepares: async ({ settings }) => ({ abre: opensAt([openingOf(settings)]) }),
  colleaguesOf: () => [],
  async startsBooking(visit) {
    // Nobody has to name a day and an hour before he hears that the calendar is closed.
    const [outcome] = await Promise.all([asksDay(visit, 'askDate'), checkAccess(visit)])
    return outcome
  },

  openingFor: ({ settings }) => openingOf(settings),
  isFree: checkEventAvailability,
  hoursLeft,

  books: createEvent,
  appointmentsOf: consultarAgendamentosCliente,
  cancels: cancelarAgendamento,
  moves: moveEvent,
  tellsOfBookings: ({ AGENDAMENTO_GOOGLE_CALENDAR }) => AGENDAMENTO_GOOGLE_CALENDAR === 'habilitada',
} satisfies Calendar
