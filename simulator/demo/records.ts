/*
 * Describes which records a request may put into the calendar, booking, billing and site services,
 * and moves them in and out of the world. Input is parsed with worldRecords first, and putRecords
 * then assigns the parsed parts to the services. A list that is given replaces the old one as a
 * whole, and a list left out stays.
 */
import * as v from 'valibot'
import type { World } from '../index.ts'

const text = v.string()
const id = v.union([v.string(), v.number()])
const optional = v.optional
const list = <Entry extends v.GenericSchema>(entry: Entry) => optional(v.array(entry))

/**
 * The default is a function, so each parse gets an array of its own. It also means that posting a
 * part without fails clears the failures set earlier for that service. A status is 0 or lies
 * between 400 and 599.
 */
const fails = optional(
  v.array(
    v.strictObject({
      path: optional(text),
      status: optional(v.union([v.literal(0), v.pipe(v.number(), v.integer(), v.minValue(400), v.maxValue(599))])),
      reason: optional(text),
      delay: optional(v.pipe(v.number(), v.minValue(0))),
      times: optional(v.pipe(v.number(), v.integer(), v.minValue(1))),
    }),
  ),
  () => [],
)

const eventTime = v.object({ date: optional(text), dateTime: optional(text), timeZone: optional(text) })
/**
 * Events are loose, so further fields such as summary are kept, while an unknown key beside events
 * and fails is refused.
 */
const calendar = v.strictObject({ events: list(v.looseObject({ start: eventTime, end: eventTime })), fails })

const business = v.object({ slug: text, uid: text, email: text, user_id: id, holidays: v.nullish(v.array(text)) })
/**
 * A single business may be given without a list; the transform wraps it, so what comes out is an
 * array either way.
 */
const bookings = v.strictObject({
  business: optional(
    v.union([
      v.array(business),
      v.pipe(
        business,
        v.transform(one => [one]),
      ),
    ]),
  ),
  staffs: list(v.object({ id, name: text })),
  working_days: list(v.object({ day: id, staff_id: id, start: v.nullable(text), end: v.nullable(text) })),
  working_times: list(v.object({ day: v.number(), start: text, end: text })),
  services: list(
    v.object({
      id,
      name: text,
      duration: v.number(),
      duration_type: v.picklist(['hour', 'minute']),
      meet_link: optional(text),
    }),
  ),
  customers: list(v.object({ id, name: optional(text), phone: text, email: text })),
  appointments: list(
    v.object({
      id,
      date: text,
      time: text,
      note: optional(text),
      service_id: id,
      staff_id: id,
      customer_id: optional(id),
      business_id: optional(text),
    }),
  ),
  fails,
})

const billing = v.strictObject({
  customers: list(v.looseObject({ id: text, name: text, cpfCnpj: text, deleted: optional(v.boolean()) })),
  payments: list(
    v.looseObject({
      id: text,
      customer: text,
      status: optional(text),
      billingType: optional(text),
      value: v.number(),
      dueDate: text,
      invoiceNumber: optional(text),
      invoiceUrl: v.nullish(text),
      pix: optional(v.boolean()),
      deleted: optional(v.boolean()),
    }),
  ),
  fails,
})

/**
 * No field is required, but an unknown one is refused, so a misspelt name fails instead of being
 * lost.
 */
const message = v.strictObject({
  id: optional(id),
  enviado: optional(v.unknown()),
  instance: optional(text),
  customer_phone: optional(text),
  customer_name: optional(text),
  phone: optional(text),
  message: optional(text),
  arquivo: optional(v.unknown()),
  desativarFluxo: optional(v.boolean()),
})
const site = v.strictObject({ reminders: list(message), orders: list(message), messages: list(message), fails })

/** What the services of this world can be made to hold; a part that is left out stays as it is, but for `fails`. */
export const worldRecords = v.strictObject({
  calendar: optional(calendar),
  bookings: optional(bookings),
  billing: optional(billing),
  site: optional(site),
})

/**
 * Hands out the live service objects, not copies, and leaves the rest of the world out of the
 * answer.
 */
export const showRecords = ({ calendar, bookings, billing, site }: World) => ({ calendar, bookings, billing, site })

export function putRecords(
  world: World,
  { calendar, bookings, billing, site }: v.InferOutput<typeof worldRecords>,
): void {
  // Object.assign ignores undefined, so a service that the request does not name needs no check.
  Object.assign(world.calendar, calendar)
  Object.assign(world.bookings, bookings)
  Object.assign(world.billing, billing)
  Object.assign(world.site, site)
}
