/*
 * Answers booking requests from records held in memory. A request is matched by method and path,
 * its query is read through a strict schema, and the handler then reads or edits the one records
 * object that the caller also gets. Asking for a slot, booking it and moving a booking share the
 * same test of freedom, and a slot that fails it is answered with other times of that day. A
 * customer has to be registered before a booking can name one. Times travel as text and are
 * compared as minutes since midnight.
 */
import * as v from 'valibot'
import type { Failure } from './faults.ts'
import { readBody, type Wording } from './schema.ts'
import { type Incoming, isValidKey, type RecordKeeper, Refusal } from './service.ts'
import { inZone, isDate } from './zones.ts'

type Id = string | number

/** What the simulated booking service holds, as it answers it. */
export interface BookingRecords {
  business: Business[]
  /**
   * Staff carry no business, so every shop answers with the same people; the same goes for the
   * services.
   */
  staffs: { id: Id; name: string }[]
  /** Without it everybody works from Monday to Friday, 9 to 18. */
  working_days?: { day: number; staff_id: Id; start: string; end: string }[]
  /** Breaks, whatever the name says. */
  working_times: { day: number; start: string; end: string }[]
  services: BookedService[]
  customers: { id: Id; name?: string; phone: string; email: string }[]
  appointments: BookedAppointment[]
  fails: Failure[]
}

export interface Business {
  slug: string
  uid: string
  email: string
  user_id: Id
  /** "2027-9-7": without leading zeros. */
  holidays?: string[]
}

interface BookedService {
  id: Id
  name: string
  /**
   * Counted in `duration_type`: 2 with "hour" lasts 120 minutes, 30 with "minute" lasts 30.
   */
  duration: number
  duration_type: 'hour' | 'minute'
  /** Where customers are met who need not come; no look-up shows it. */
  meet_link?: string
}

export interface BookedAppointment {
  id: Id
  /** "YYYY-MM-DD" */
  date: string
  /** "HH:MM-HH:MM" */
  time: string
  note?: string
  service_id: Id
  staff_id: Id
  /** Without a customer it is everybody's, without the `uid` of a business it stands in every shop. */
  customer_id?: Id
  business_id?: string
}

const wording: Wording = {
  missing: field => ({ message: `Missing ${field}` }),
  unknown: field => ({ message: `Unknown ${field}` }),
  wrongType: field => ({ message: `Invalid ${field}` }),
}

const text = v.string()
const date = v.pipe(text, v.check(isDate, 'Invalid date'))
/**
 * The parentheses hold the two alternatives for the hour together, so that the minutes belong to
 * both. "09:00" and "23:59" fit, "9:00" and "24:00" do not.
 */
const CLOCK = '([01]\\d|2[0-3]):[0-5]\\d'
const time = v.pipe(text, v.regex(new RegExp(`^${CLOCK}$`), 'Invalid time'))
/**
 * Checks the form alone: "15:00-14:00" passes here and is turned down by `checkLength`, as its
 * length of -60 fits no service.
 */
const range = v.pipe(text, v.regex(new RegExp(`^${CLOCK}-${CLOCK}$`), 'Invalid time'))
/**
 * Query values arrive as text, hence '0' and not the number.
 */
const zero = v.literal('0')

/**
 * The `id` means something else from path to path: a business's email, a customer's phone, or the
 * id of a service or an appointment.
 */
const byId = v.strictObject({ id: text })
const registration = v.strictObject({ uid: text, name: text, phone: text, email: text, password: text })
/**
 * Has a start without an end; the end follows from the length of the service.
 */
const slotQuery = v.strictObject({ date, time, uid: text, service_id: text, staff_id: text })
const ofCustomer = v.strictObject({ customer_id: text, uid: text })
const creation = v.strictObject({
  user_id: text,
  business_id: text,
  customer_id: text,
  staff_id: text,
  service_id: text,
  location_id: zero,
  sub_location_id: zero,
  date,
  time: range,
  note: text,
  group_booking: zero,
  total_person: v.literal('1'),
  status: zero,
  pay_info: zero,
  sync_calendar: zero,
  sync_calendar_staff: zero,
  sync_calendar_user: zero,
})
/**
 * Names neither staff nor service, so a moved appointment keeps both.
 */
const change = v.strictObject({ appointment_id: text, date, time: range, note: text })
const account = v.strictObject({ email: text, password: text })

/** Who is booked, with whom, and when. */
type Slot = Pick<BookedAppointment, 'date' | 'time' | 'staff_id' | 'business_id'>

/**
 * Days count from 1 for Sunday to 7 for Saturday, so these are Monday to Friday.
 */
const WORKDAYS = [2, 3, 4, 5, 6]
const STEP_MINUTES = 30
const DAY_MINUTES = 24 * 60

/** The booking service with one shop, two members of staff and three services, until somebody says otherwise. */
export function createBookingService() {
  // Handlers look into this object at each request, so whatever a caller changes in it counts from
  // the next request on.
  const records: BookingRecords = {
    business: [{ slug: 'loja', uid: 'loja', email: 'loja@example.com', user_id: 1, holidays: [] }],
    staffs: [
      { id: 1, name: 'Bia' },
      { id: 2, name: 'Caio' },
    ],
    working_times: [],
    services: [
      { id: 1, name: 'Corte', duration: 30, duration_type: 'minute' },
      { id: 2, name: 'Coloração', duration: 2, duration_type: 'hour' },
      {
        id: 3,
        name: 'Consultoria por vídeo',
        duration: 1,
        duration_type: 'hour',
        meet_link: 'https://meet.example.com/loja',
      },
    ],
    customers: [],
    appointments: [],
    fails: [],
  }

  // A function and not a value, so that staff or `working_days` set later are seen. The two
  // members of staff at the start give ten rows.
  const workingDays = () =>
    records.working_days ??
    records.staffs.flatMap(({ id }) => WORKDAYS.map(day => ({ day, staff_id: id, start: '09:00', end: '18:00' })))

  // A slot is free if it lies within working hours, meets no break and no other appointment, and
  // has not begun yet. `moved` is the stored appointment that is about to leave its old time.
  function isFree(slot: Slot, now: Date, moved?: BookedAppointment): boolean {
    const [start, end] = minutesOf(slot.time)
    // A date without a time is read as midnight UTC, so the weekday must be taken in UTC too, or
    // it could slip by a day. 2027-01-05, a Tuesday, gives 3.
    const day = new Date(slot.date).getUTCDay() + 1
    // Times that merely touch do not overlap: next to 15:00-15:30 (900 to 930), 15:30-16:00 fails
    // at 930 < 930, while 15:15-15:45 passes both comparisons.
    const overlaps = ({ time }: { time: string }) => minutesOf(time)[0] < end && minutesOf(time)[1] > start
    // One row has to hold the whole slot; two adjoining rows do not add up. Clock times are
    // compared as text, which works only while the rows keep their leading zeros.
    const isOpen = workingDays().some(
      row =>
        row.day === day &&
        isSame(row.staff_id, slot.staff_id) &&
        row.start <= clockOf(start) &&
        clockOf(end) <= row.end,
    )
    // Breaks name no member of staff and so hold for everybody on that day.
    const isPause = records.working_times.some(row => row.day === day && overlaps({ time: `${row.start}-${row.end}` }))
    // `moved` is told apart by identity, so callers must pass the stored object itself; a copy
    // would block its own new time.
    const isTaken = records.appointments.some(
      other =>
        other !== moved &&
        other.date === slot.date &&
        isSame(other.staff_id, slot.staff_id) &&
        isOf(other.business_id, slot.business_id) &&
        overlaps(other),
    )
    // Text order equals time order here, as both sides run from year to minute. A slot that starts
    // in the current minute still counts as free.
    const isPast = `${slot.date}T${clockOf(start)}` < inZone(now, 'America/Sao_Paulo').slice(0, 16)
    return isOpen && !isPause && !isTaken && !isPast
  }

  /** Refuses a slot with the times that the same day has to offer. */
  function refusal(slot: Slot, now: Date): object {
    // The length of the refused slot is kept for the offers: on an empty day from 9 to 18, 30
    // minutes fit from 09:00 to 17:30, two hours from 09:00 to 16:00.
    const [start, end] = minutesOf(slot.time)
    const starts = Array.from({ length: DAY_MINUTES / STEP_MINUTES }, (_, step) => step * STEP_MINUTES)
    const offered = starts.filter(from =>
      isFree({ ...slot, time: `${clockOf(from)}-${clockOf(from + end - start)}` }, now),
    )
    return { success: false, horarios_disponiveis: offered.map(clockOf) }
  }

  // Keys are method and path exactly as `answer` puts them together.
  const endpoints: Record<string, (request: Incoming) => object> = {
    'GET /api/business': ({ query }) => {
      const { id } = readBody(byId, query, wording)
      // An unknown email gives an empty list here and no 404, beside the staff and hours.
      return {
        business: records.business.filter(({ email }) => email === id),
        staffs: records.staffs,
        working_days: workingDays(),
        working_times: records.working_times,
      }
    },
    'GET /api/customer': ({ query }) => {
      const { id } = readBody(byId, query, wording)
      // The stored phone is reduced, the asked one is not: "+55 11 98888-7777" is found by
      // "11988887777".
      const customers = records.customers.filter(({ phone }) => nationalNumber(phone) === id)
      return customers.length > 0 ? { customers } : { error: 'Customer not found' }
    },
    'GET /api/services': ({ query }) => {
      const { id } = readBody(byId, query, wording)
      find(records.business, 'Business', { email: id })
      return { services: records.services.map(({ meet_link, ...service }) => service) }
    },
    'GET /api/service': ({ query, headers }) => {
      // A missing or different header leaves the token empty. This comes before the query is read,
      // so a bad key is answered with 401 even if the `id` is missing.
      const [, token = ''] = /^Bearer (\S+)$/.exec(headers.authorization ?? '') ?? []
      if (!isValidKey(token)) throw new Refusal({ status: 401, message: 'Unauthorized' })
      const { duration, duration_type } = find(records.services, 'Service', readBody(byId, query, wording))
      return [{ duration, duration_type }]
    },
    'GET /api/availability': ({ query, at }) => {
      const { uid, service_id, staff_id, date, time } = readBody(slotQuery, query, wording)
      find(records.business, 'Business', { uid })
      find(records.staffs, 'Staff', { id: staff_id })
      const [start] = minutesOf(time)
      // May run past midnight: 23:30 and two hours give 1530, written "25:30", which `minutesOf`
      // reads back as 1530.
      const end = start + lengthOf(find(records.services, 'Service', { id: service_id }))
      const slot = { date, time: `${time}-${clockOf(end)}`, staff_id, business_id: uid }
      return isFree(slot, at) ? { success: true } : refusal(slot, at)
    },
    'GET /api/appointments': ({ query }) => {
      const { customer_id, uid } = readBody(ofCustomer, query, wording)
      find(records.customers, 'Customer', { id: customer_id })
      const theirs = records.appointments.filter(
        one => isOf(one.customer_id, customer_id) && isOf(one.business_id, uid),
      )
      return { appointments: theirs.map(({ customer_id, business_id, ...appointment }) => appointment) }
    },
    'GET /api/appointments/create': ({ query, at }) => {
      const { user_id, business_id, customer_id, staff_id, service_id, date, time, note } = readBody(
        creation,
        query,
        wording,
      )
      // Both values must fit the same business, so a `uid` with another's `user_id` is a 404.
      find(records.business, 'Business', { uid: business_id, user_id })
      const service = find(records.services, 'Service', { id: service_id })
      checkLength(time, service)
      // The ids are taken from the records found and not from the query, so that a number stays a
      // number in the store.
      const appointment = {
        id: nextId(records.appointments),
        date,
        time,
        note,
        service_id: service.id,
        staff_id: find(records.staffs, 'Staff', { id: staff_id }).id,
        customer_id: find(records.customers, 'Customer', { id: customer_id }).id,
        business_id,
      }
      // No `await` stands between this check and the push, so no other request can take the slot
      // in between.
      if (!isFree(appointment, at)) return refusal(appointment, at)
      records.appointments.push(appointment)
      return { success: true, meet_link: service.meet_link ?? null }
    },
    'POST /api/appointments/change': ({ query, at }) => {
      const { appointment_id, date, time, note } = readBody(change, query, wording)
      const appointment = find(records.appointments, 'Appointment', { id: appointment_id })
      checkLength(time, find(records.services, 'Service', { id: appointment.service_id }))
      // A copy to test with; the stored appointment stays as it is until the new time proves free.
      const moved = { ...appointment, date, time }
      if (!isFree(moved, at, appointment)) return refusal(moved, at)
      // Edits the stored object in place, so its id and its position in the list remain.
      Object.assign(appointment, { date, time, note })
      return { success: true }
    },
    'POST /api/appointments/cancel': ({ query }) => {
      const appointment = find(records.appointments, 'Appointment', readBody(byId, query, wording))
      records.appointments.splice(records.appointments.indexOf(appointment), 1)
      return { success: true }
    },
    'POST /api/user/check': ({ query }) => {
      const { email, password } = readBody(account, query, wording)
      return { success: records.business.some(one => one.email === email) && isValidKey(password) }
    },
  }

  /** Its path ends with the business's `user_id`. */
  function register(userId: string, { query }: Incoming): object {
    // What is left over, name, phone and email, becomes the customer; the password and `uid` are
    // not stored.
    const { uid, password, ...customer } = readBody(registration, query, wording)
    find(records.business, 'Business', { uid, user_id: userId })
    const isKnown = records.customers.some(({ phone }) => phone === customer.phone)
    // Empty texts pass the schema, so they are caught here, with an ordinary answer and no error.
    if (isKnown || !customer.name || !customer.email || !password) return { success: false }
    records.customers.push({ id: nextId(records.customers), ...customer })
    return { success: true }
  }

  return {
    records,
    answer(request) {
      const { method, path, headers, size } = request
      // All input belongs in the query, so a request with a body is refused. The content type is
      // still required, and exactly in this form.
      if (headers['content-type'] !== 'application/json' || size > 0) throw new Refusal({ message: 'Invalid request' })
      const [, userId] = /^POST \/api\/customer\/([^/]+)$/.exec(`${method} ${path}`) ?? []
      if (userId) return { body: register(decodeURIComponent(userId), request) }
      const endpoint = endpoints[`${method} ${path}`]
      if (!endpoint) throw new Refusal({ status: 404, message: 'Not found' })
      return { body: endpoint(request) }
    },
    refuse: ({ status, message }) => ({ status, body: { error: message } }),
  } satisfies RecordKeeper & { records: BookingRecords }
}

/** A query has texts only. */
const isSame = (one: unknown, other: unknown) => String(one) === String(other)

/**
 * Only undefined means no owner; a null is compared as the text "null".
 */
const isOf = (owner: unknown, asked: unknown) => owner === undefined || isSame(owner, asked)

/** The first record with these values. */
function find<T extends object>(records: T[], name: string, values: Partial<Record<keyof T, Id>>): T {
  const fits = (record: T) => Object.entries(values).every(([key, value]) => isSame(record[key as keyof T], value))
  const found = records.find(fits)
  if (!found) throw new Refusal({ status: 404, message: `${name} not found` })
  return found
}

/** Without the country's code, however it was written. */
const nationalNumber = (phone: string) => phone.replace(/\D/g, '').replace(/^55(?=\d{10,11}$)/, '')

/**
 * One above the highest: ids 1 and 5 give 6, an empty list gives 1, and an id that is no number
 * counts as 0.
 */
const nextId = (records: { id: Id }[]) => Math.max(0, ...records.map(({ id }) => Number(id) || 0)) + 1

const lengthOf = ({ duration, duration_type }: BookedService) => duration * (duration_type === 'hour' ? 60 : 1)

/**
 * A booking brings its own end, which has to agree with the service: 15:00-16:00 is 60 minutes and
 * is refused for a service of 30.
 */
function checkLength(time: string, service: BookedService): void {
  const [start, end] = minutesOf(time)
  if (end - start !== lengthOf(service)) throw new Refusal({ message: 'Invalid time' })
}

/** Start and end of "HH:MM-HH:MM" in minutes since midnight; a time alone is its own end. */
function minutesOf(time: string): [number, number] {
  const [start = 0, end = start] = time.split('-').map(clock => {
    const [hours, minutes] = clock.split(':').map(Number)
    return hours! * 60 + minutes!
  })
  return [start, end]
}

/**
 * 930 becomes 15.5 and 30, hence "15:30". Hours are not wrapped at 24.
 */
const clockOf = (minutes: number) =>
  [minutes / 60, minutes % 60].map(part => String(Math.floor(part)).padStart(2, '0')).join(':')
