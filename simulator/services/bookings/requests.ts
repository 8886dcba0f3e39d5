/*
 * Describes the query of each booking endpoint and reads it, with shared wording for what is
 * wrong. The objects are strict, so a field too many is refused like a missing one.
 */
import * as v from 'valibot'
import { readBody, type Wording } from '../schema.ts'
import type { Incoming } from '../service.ts'
import { isDate } from '../zones.ts'

const wording: Wording = {
  missing: field => ({ message: `Missing ${field}` }),
  unknown: field => ({ message: `Unknown ${field}` }),
  wrongType: field => ({ message: `Invalid ${field}` }),
}

/**
 * The result has the type of the schema's output, so handlers can take the fields apart without
 * casts.
 */
export const read = <Query>(schema: v.GenericSchema<unknown, Query>, { query }: Incoming): Query =>
  readBody(schema, query, wording)

const text = v.string()
const date = v.pipe(text, v.check(isDate, 'Invalid date'))
const CLOCK = '([01]\\d|2[0-3]):[0-5]\\d'
const time = v.pipe(text, v.regex(new RegExp(`^${CLOCK}$`), 'Invalid time'))
/**
 * Does not compare the two times; whether the end fits the start is left to the check of the
 * service's length.
 */
const range = v.pipe(text, v.regex(new RegExp(`^${CLOCK}-${CLOCK}$`), 'Invalid time'))
/**
 * A query carries text, so the number 0 would not match.
 */
const zero = v.literal('0')

export const byId = v.strictObject({ id: text })
export const registration = v.strictObject({ uid: text, name: text, phone: text, email: text, password: text })
export const slotQuery = v.strictObject({ date, time, uid: text, service_id: text, staff_id: text })
export const ofCustomer = v.strictObject({ customer_id: text, uid: text })
export const creation = v.strictObject({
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
export const change = v.strictObject({ appointment_id: text, date, time: range, note: text })
export const account = v.strictObject({ email: text, password: text })
