/*
 * Serves the booking endpoints from records in memory that are made anew for each service created.
 * `answer` checks the form of the request, picks the handler by method and path, and derives the
 * status from the body that comes back. Handlers read the query through the schemas, look up what
 * it names, and leave questions of time to the slot functions. What cannot be read or found is
 * thrown as a `Refusal`, which `refuse` turns into an answer, while a slot that is taken is an
 * ordinary result with other times in it.
 */
import type { BookedAppointment, BookingRecords, Id } from '../records.ts'
import { type Incoming, isValidKey, type RecordKeeper, Refusal } from '../service.ts'
import { account, byId, change, creation, ofCustomer, read, registration, slotQuery } from './requests.ts'
import { isFree, isOf, isSame, lengthOf, minutesOf, othersThan, rangeOf, workingDays } from './slots.ts'

/** A shop with two members of staff and three services. */
const newRecords = (): BookingRecords => ({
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
      name: 'Consulta por vídeo',
      duration: 1,
      duration_type: 'hour',
      meet_link: 'https://meet.example.com/loja',
    },
  ],
  customers: [],
  appointments: [],
  fails: [],
})

/** The booking service Tavrel. What it is not known to take, it refuses. */
export function createBookingService() {
  const records = newRecords()

  const endpoints: Record<string, (request: Incoming) => object> = {
    'GET /api/business'(request) {
      const { id } = read(byId, request)
      const { staffs, working_times } = records
      // Filtered, not looked up: an unknown email gives an empty list and no 404.
      const business = records.business.filter(({ email }) => email === id)
      return { business, staffs, working_days: workingDays(records), working_times }
    },

    'GET /api/services'(request) {
      find(records.business, { email: read(byId, request).id })
      // Takes the link out of a copy, so the stored service keeps it for the answer to a booking.
      return { services: records.services.map(({ meet_link, ...service }) => service) }
    },

    'GET /api/customer'(request) {
      const { id } = read(byId, request)
      // Only the stored phone is reduced to its national digits, so the query must bring them
      // bare, as in "11988887777".
      const customers = records.customers.filter(({ phone }) => nationalNumber(phone) === id)
      return customers.length > 0 ? { customers } : { error: 'Customer not found' }
    },

    'GET /api/availability'(request) {
      const { uid, service_id, staff_id, date, time } = read(slotQuery, request)
      find(records.business, { uid })
      find(records.staffs, { id: staff_id })
      const length = lengthOf(find(records.services, { id: service_id }))
      // The query has just a start: 15:00 and a service of 30 minutes make "15:00-15:30".
      const slot = { date, time: rangeOf(minutesOf(time)[0], length), staff_id, business_id: uid }
      return isFree(records, slot, request.at) ? { success: true } : refusal(slot, request)
    },

    'GET /api/appointments'(request) {
      const { customer_id, uid } = read(ofCustomer, request)
      find(records.customers, { id: customer_id })
      // An appointment that names no customer or no business is listed for whoever asks.
      const theirs = records.appointments.filter(
        one => isOf(one.customer_id, customer_id) && isOf(one.business_id, uid),
      )
      // No appointments is a 404 here, not an empty list.
      if (theirs.length === 0) throw new Refusal({ status: 404, message: 'Appointments not found' })
      return { appointments: theirs.map(({ customer_id, business_id, ...appointment }) => appointment) }
    },

    'GET /api/appointments/create'(request) {
      const { user_id, business_id, customer_id, staff_id, service_id, date, time, note } = read(creation, request)
      find(records.business, { uid: business_id, user_id })
      const service = find(records.services, { id: service_id })
      // Ids come from the records found, so they keep their stored type where the query has text.
      // Each look-up also throws if the record does not exist.
      const appointment = {
        id: nextId(records.appointments),
        date,
        time,
        note,
        service_id: service.id,
        staff_id: find(records.staffs, { id: staff_id }).id,
        customer_id: find(records.customers, { id: customer_id }).id,
        business_id,
      }
      // Before the question of freedom, so that a wrong length is refused as invalid instead of
      // being answered with other times.
      checkLength(appointment)
      if (!isFree(records, appointment, request.at)) return refusal(appointment, request)
      // Check and push run without an `await` between them, so two requests cannot both get the
      // slot.
      records.appointments.push(appointment)
      // JSON drops undefined, so null keeps the field in the answer of a service without a link.
      return { success: true, meet_link: service.meet_link ?? null }
    },

    'POST /api/appointments/change'(request) {
      const { appointment_id, ...changes } = read(change, request)
      const appointment = find(records.appointments, { id: appointment_id })
      // Date, time and note are laid over a copy; the stored appointment changes only once the new
      // slot is free.
      const moved = { ...appointment, ...changes }
      checkLength(moved)
      // The last argument must be the stored object, since `isFree` leaves it out by identity.
      if (!isFree(records, moved, request.at, appointment)) return refusal(moved, request)
      Object.assign(appointment, changes)
      return { success: true }
    },

    'POST /api/appointments/cancel'(request) {
      const appointment = find(records.appointments, read(byId, request))
      // `find` returned an element of this very list, so the index exists. A second cancellation
      // fails earlier, with a 404.
      records.appointments.splice(records.appointments.indexOf(appointment), 1)
      return {}
    },

    'POST /api/user/check'(request) {
      const { email, password } = read(account, request)
      return { success: records.business.some(one => one.email === email) && isValidKey(password) }
    },
  }

  /** The one path with a value in it, the business's `user_id`. */
  function register(user_id: string, request: Incoming): object {
    const { uid, password, ...customer } = read(registration, request)
    find(records.business, { uid, user_id })
    const isKnown = records.customers.some(({ phone }) => phone === customer.phone)
    // The schema lets empty texts through; here they lead to the same answer as a phone that is
    // already known.
    if (isKnown || !customer.name || !customer.email || !password) return { success: false }
    records.customers.push({ id: nextId(records.customers), ...customer })
    return { success: true }
  }

  // `Slot` is not exported, so its type is taken from the function that receives it.
  const refusal = (slot: Parameters<typeof othersThan>[0], { at }: Incoming) => ({
    success: false,
    horarios_disponiveis: othersThan(slot, records, at),
  })

  // The service is found through the appointment, which lets booking and moving share the check:
  // 15:00-16:00 is 60 minutes and fails for a service of 30.
  function checkLength({ time, service_id }: BookedAppointment): void {
    const [start, end] = minutesOf(time)
    if (end - start !== lengthOf(find(records.services, { id: service_id }))) {
      throw new Refusal({ message: 'Invalid time' })
    }
  }

  return {
    records,
    answer(request) {
      const { method, path, headers, size } = request
      // Input is read from the query alone, so a body is refused, while the JSON content type is
      // required all the same.
      if (headers['content-type'] !== 'application/json' || size > 0) throw new Refusal({ message: 'Invalid request' })
      const [, userId] = /^POST \/api\/customer\/([^/]+)$/.exec(`${method} ${path}`) ?? []
      if (userId) return { body: register(decodeURIComponent(userId), request) }
      const endpoint = endpoints[`${method} ${path}`]
      if (!endpoint) throw notFound()
      const body = endpoint(request)
      // The list of other times marks a slot that was not free, so a handler that answers with
      // this key gets 409, even if the list is empty.
      return { status: 'horarios_disponiveis' in body ? 409 : 200, body }
    },
    refuse: ({ status, message }) => ({ status, body: { error: message } }),
  } satisfies RecordKeeper
}

const notFound = () => new Refusal({ status: 404, message: 'Not found' })

/** The first record with these values. */
function find<T extends object>(records: T[], values: Partial<Record<keyof T, Id>>): T {
  const fits = (record: T) => Object.entries(values).every(([key, value]) => isSame(record[key as keyof T], value))
  const found = records.find(fits)
  if (!found) throw notFound()
  return found
}

/** A number's digits without the country's code, however it was written. */
const nationalNumber = (phone: string) => phone.replace(/\D/g, '').replace(/^55(?=\d{10,11}$)/, '')

/**
 * Ids 1 and 3 give 4, and an empty list gives 1. An id that is no number counts as 0 and cannot
 * spoil the maximum.
 */
const nextId = (records: { id: Id }[]) => Math.max(0, ...records.map(({ id }) => Number(id) || 0)) + 1
