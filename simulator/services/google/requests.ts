import * as v from 'valibot'
import type { Wording } from '../schema.ts'
import { Refusal } from '../service.ts'
import { isDate, isZone } from '../zones.ts'

/** The calendar's own zone. It is not the shop's, whose clock a request has to ask for. */
export const calendarZone = 'UTC'

export const wording: Wording = {
  missing: field => ({ message: `Missing ${field}.`, code: 'required' }),
  unknown: field => ({ message: `Unknown name "${field}".` }),
  wrongType: field => ({ message: `Invalid value for: ${field}` }),
}

export const invalid = (message: string) => new Refusal({ message, code: 'invalid' })
export const emptyRange = () => new Refusal({ message: 'The specified time range is empty.', code: 'timeRangeEmpty' })
export const badTime = () => new Refusal({ message: 'Bad Request' })
export const notFound = () => new Refusal({ status: 404, message: 'Not Found' })

const text = v.optional(v.string())
const time = v.strictObject({ date: text, dateTime: text, timeZone: text })
export const eventBody = v.strictObject({
  id: v.optional(v.pipe(v.string(), v.regex(/^[a-v0-9]{5,1024}$/, 'Invalid resource id value.'))),
  summary: text,
  description: text,
  location: text,
  start: time,
  end: time,
  transparency: v.optional(v.picklist(['opaque', 'transparent'])),
  attendees: v.optional(v.array(v.strictObject({ email: text, displayName: text }))),
  reminders: v.optional(v.strictObject({ useDefault: v.boolean() })),
  conferenceData: v.optional(
    v.strictObject({
      createRequest: v.strictObject({
        requestId: v.string(),
        conferenceSolutionKey: v.strictObject({ type: v.string() }),
      }),
    }),
  ),
})
const sendUpdates = v.optional(v.picklist(['all', 'externalOnly', 'none']))
export const insertQuery = v.strictObject({ conferenceDataVersion: v.optional(v.picklist(['0', '1'])), sendUpdates })
export const deleteQuery = v.strictObject({ sendUpdates })
const zone = v.optional(v.string(), calendarZone)
export const getQuery = v.strictObject({ timeZone: zone })
export const listQuery = v.strictObject({
  timeMin: text,
  timeMax: text,
  q: text,
  singleEvents: v.optional(v.picklist(['true', 'false'])),
  orderBy: v.optional(v.picklist(['startTime', 'updated'])),
  maxResults: v.optional(v.pipe(v.string(), v.regex(/^[1-9]\d*$/, 'Invalid value for: maxResults'))),
  pageToken: text,
  timeZone: zone,
})
export type ListQuery = v.InferOutput<typeof listQuery>

/** An offset can only be missing where a zone says it. */
export function isMoment(text: string, hasZone = false): boolean {
  const [, date, offset] = /^(\d{4}-\d\d-\d\d)T\d\d:\d\d:\d\d(?:\.\d+)?(Z|[+-]\d\d:\d\d)?$/.exec(text) ?? []
  return isDate(date ?? '') && Boolean(offset || hasZone) && !Number.isNaN(Date.parse(text))
}

export function checkZone(name: string): void {
  if (!isZone(name)) throw invalid('Invalid time zone definition for start time.')
}

export function checkList({ timeMin, timeMax, timeZone, orderBy, singleEvents }: ListQuery): void {
  checkZone(timeZone)
  for (const limit of [timeMin, timeMax]) if (limit !== undefined && !isMoment(limit)) throw badTime()
  if (timeMin && timeMax && Date.parse(timeMin) >= Date.parse(timeMax)) throw emptyRange()
  if (orderBy === 'startTime' && singleEvents !== 'true') {
    throw invalid('The requested ordering is not available for the particular query.')
  }
}

export function checkAttendees(attendees: { email?: string }[] = []): void {
  for (const { email } of attendees) {
    if (!email) throw new Refusal({ message: 'Missing attendee email.', code: 'required' })
    if (!/^[\w.!#$%&'*+/=?^`{|}~-]+@[a-z\d-]+(\.[a-z\d-]+)+$/i.test(email)) throw invalid('Invalid attendee email.')
  }
}
