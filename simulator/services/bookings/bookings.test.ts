/*
 * Drives the booking service over HTTP, with the clock held at one moment and one server for the
 * whole file. The first test takes a customer from registration to cancellation, and the tables
 * after it cover slots that are not free and requests that are refused. The records are shared, so
 * the order of the tests matters.
 */
import { afterAll, expect, test, vi } from 'vitest'
import { startServices } from '../index.ts'

// A Monday, 10:00 in São Paulo. Only `Date` is replaced, so the timers that the server and `fetch`
// may need keep running.
vi.useFakeTimers({ toFake: ['Date'], now: new Date('2027-01-04T13:00:00Z') })
const { addresses, bookings, close } = await startServices()
afterAll(close)

const json = { 'content-type': 'application/json' }
async function ask(
  request: string,
  query: Record<string, string | number> = {},
  headers: Record<string, string> = json,
) {
  // A request is written as "GET customer": the method, a space, and the path after /api/.
  const [method, path] = request.split(' ')
  const values = new URLSearchParams()
  for (const [name, value] of Object.entries(query)) values.set(name, String(value))
  const response = await fetch(`${addresses.bookings}/api/${path}?${values}`, { method, headers })
  // biome-ignore lint/suspicious/noExplicitAny: every request has an answer of its own
  return { status: response.status, body: (await response.json()) as any }
}

/**
 * The space and the ampersand in the password show that values are encoded; a bare "&" would split
 * it into a further field.
 */
const ana = { uid: 'loja', name: 'Ana', phone: '11988887777', email: 'ana@example.com', password: 'a b&c' }
/**
 * A Tuesday within working hours; service 1 takes 30 minutes, so the slot ends at 15:30.
 */
const slot = { date: '2027-01-05', time: '15:00', uid: 'loja', service_id: 1, staff_id: 1 }
const zeros =
  'location_id sub_location_id group_booking status pay_info sync_calendar sync_calendar_staff sync_calendar_user'
const booking = {
  user_id: 1,
  business_id: 'loja',
  customer_id: 1,
  staff_id: 1,
  service_id: 1,
  date: slot.date,
  time: '15:00-15:30',
  note: 'Sobre: Corte',
  total_person: 1,
  ...Object.fromEntries(zeros.split(' ').map(name => [name, 0])),
}

// Each step builds on the one before. Customer 1 stays registered afterwards, while the
// appointment is gone again.
test('a new customer registers, books, moves and cancels', async () => {
  const business = (await ask('GET business', { id: 'loja@example.com' })).body
  expect(business).toMatchObject({ business: bookings.business, staffs: bookings.staffs, working_times: [] })
  expect(business.working_days).toContainEqual({ day: 2, staff_id: 1, start: '09:00', end: '18:00' })

  expect((await ask('GET customer', { id: ana.phone })).body).toEqual({ error: 'Customer not found' })
  expect((await ask('POST customer/1', ana)).body).toEqual({ success: true })
  expect((await ask('GET customer', { id: ana.phone })).body.customers).toMatchObject([{ id: 1, email: ana.email }])

  expect((await ask('GET availability', slot)).body).toEqual({ success: true })
  expect((await ask('GET appointments/create', booking)).body).toEqual({ success: true, meet_link: null })
  // 14:30 and 15:30 touch the booked half hour on either side, and 09:00 and 17:30 are the first
  // and last that fit the day.
  const refusal = {
    success: false,
    horarios_disponiveis: expect.arrayContaining(['09:00:00', '14:30:00', '15:30:00', '17:30:00']),
  }
  expect((await ask('GET availability', slot)).body).toEqual(refusal)
  expect((await ask('GET appointments/create', booking)).body).toEqual(refusal)

  const [appointment] = (await ask('GET appointments', { customer_id: 1, uid: 'loja' })).body.appointments
  const { date, time, note } = booking
  expect(appointment).toEqual({ id: 1, date, time, note, service_id: 1, staff_id: 1 })
  // Overlaps the old time by a quarter of an hour, so it succeeds only because an appointment does
  // not block itself.
  const moved = { appointment_id: 1, date, time: '15:15-15:45', note }
  expect((await ask('POST appointments/change', moved)).body).toEqual({ success: true })
  expect(bookings.appointments).toMatchObject([{ time: moved.time }])
  expect((await ask('POST appointments/cancel', { id: 1 })).body.error).toBeUndefined()
  expect((await ask('POST appointments/cancel', { id: 1 })).status).toBe(404)
  expect(bookings.appointments).toEqual([])
})

// With 30 minutes, 17:45 would end at 18:15, after closing; 09:30 on the fourth is half an hour
// before the held clock.
test.for([
  ['on a Sunday', { date: '2027-01-10' }],
  ['past closing time', { time: '17:45' }],
  ['in the past', { date: '2027-01-04', time: '09:30' }],
] as const)('nobody books %s', async ([, changes]) => {
  expect((await ask('GET availability', { ...slot, ...changes })).body.success).toBe(false)
})

// The case with the wrong length needs customer 1 from the first test: customers are looked up
// before the length is checked, and an unknown one would give 404 instead of 400.
test.for([
  ['an unknown path', 'GET staff', {}, json, 404],
  ['another method', 'POST availability', slot, json, 404],
  ['a missing value', 'GET customer', {}, json, 400],
  ['a value too many', 'GET customer', { id: 1, uid: 'loja' }, json, 400],
  ['a date in another form', 'GET availability', { ...slot, date: '05/01/2027' }, json, 400],
  ['a time that does not fit the service', 'GET appointments/create', { ...booking, time: '15:00-16:00' }, json, 400],
  ['no content type', 'GET customer', { id: 1 }, {}, 400],
] as const)('%s is refused', async ([, request, query, headers, status]) => {
  expect((await ask(request, query, headers)).status).toBe(status)
})
