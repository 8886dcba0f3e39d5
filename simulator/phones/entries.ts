/*
 * Turns calendar events and booked appointments, two differently shaped records, into one list of
 * entries sorted by start. Both get full timestamps first, so that Date.parse can compare them.
 */
import type { BookedAppointment, BookingRecords, CalendarEvent, Id, WorldRecords } from '../services/records.ts'

export interface Entry {
  id: string
  start: string
  /** Without one it takes the whole day. */
  end?: string
  title: string
  details?: string
  /** Where it stands. */
  calendar: string
}

/** What the calendars hold, by the time at which it begins. */
export const entriesOf = ({ calendar, bookings }: WorldRecords): Entry[] =>
  [...calendar.events.map(asEntry), ...bookings.appointments.map(one => asBooked(one, bookings))].sort(
    (one, other) => Date.parse(one.start) - Date.parse(other.start),
  )

/**
 * Fixed at UTC-3: "2027-01-10" with "14:00" gives "2027-01-10T14:00:00-03:00", and without a time,
 * midnight.
 */
const shopTime = (date: string, time = '00:00') => `${date}T${time}:00-03:00`

/**
 * A whole-day event has a date but no dateTime, so it starts at midnight and its end stays
 * undefined.
 */
const asEntry = ({ id, start, end, summary = 'Ocupado', description, organizer }: CalendarEvent): Entry => ({
  id,
  start: start.dateTime ?? shopTime(start.date!),
  end: end.dateTime,
  title: summary,
  details: description,
  calendar: ['Google', organizer?.email].filter(Boolean).join(' · '),
})

function asBooked(appointment: BookedAppointment, { services, staffs, customers }: BookingRecords): Entry {
  const { id, date, time, note, business_id } = appointment
  // "14:00-15:00" splits into a start and an end on the same date.
  const [start, end] = time.split('-').map(clock => shopTime(date, clock))
  // An id that matches no record gives undefined, which the title leaves out.
  const named = (records: { id: Id; name?: string }[], wanted?: Id) => records.find(({ id }) => id === wanted)?.name
  const people = [named(customers, appointment.customer_id), named(staffs, appointment.staff_id)]
  return {
    id: `${id}`,
    start: start!,
    end,
    title: [named(services, appointment.service_id), ...people].filter(Boolean).join(' · '),
    details: note,
    calendar: ['Quendra', business_id].filter(Boolean).join(' · '),
  }
}
