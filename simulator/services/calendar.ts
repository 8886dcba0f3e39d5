/*
 * Answers requests to list, insert, read and delete calendar events from memory, for several
 * accounts at once. createCalendar holds the shared state: the live events, cancelled copies of
 * the deleted ones, and a count of reads by id. Events assigned to records and events inserted by
 * a request both go through complete, which checks their times and writes them by the shop's
 * clock. On the way out, shown makes a copy in the zone that was asked for. What a request gets
 * wrong is thrown as a Refusal, and an insertion is checked in full before the list changes.
 */
import { createHash, randomUUID } from 'node:crypto'
import * as v from 'valibot'
import type { Failure } from './faults.ts'
import { readBody, type Wording } from './schema.ts'
import { type Incoming, Refusal, type Reply } from './service.ts'
import { inZone, isDate, isZone, momentOf } from './zones.ts'

/** What the simulated Google Calendar holds. */
export interface CalendarRecords {
  /** As the service answers them. One without an organiser, or with a foreign one, stands in every account's calendar. */
  get events(): CalendarEvent[]
  /**
   * Drafts are completed before the list is replaced, so one with bad times throws and leaves the
   * earlier events in place.
   */
  set events(events: EventDraft[])
  fails: Failure[]
}

export interface CalendarEvent extends EventDraft {
  id: string
  status: string
  htmlLink: string
}

/** A day, whose end is the day after, or a moment. */
interface EventTime {
  /**
   * Once kept has read a time, either this or dateTime is set, not both.
   */
  date?: string
  dateTime?: string
  /**
   * The zone that was asked for. In a kept event dateTime is still written by the shop's clock,
   * whatever stands here.
   */
  timeZone?: string
}

export interface EventDraft {
  id?: string
  status?: string
  summary?: string
  description?: string
  location?: string
  start: EventTime
  end: EventTime
  transparency?: string
  eventType?: string
  organizer?: { email?: string; displayName?: string; self?: boolean }
  attendees?: { email?: string; displayName?: string; self?: boolean; responseStatus?: string }[]
  conferenceData?: {
    /**
     * Has no status when it comes in a request; pendingRoom sets it to pending and openRoom to
     * success.
     */
    createRequest?: {
      requestId: string
      conferenceSolutionKey: { type: string }
      status?: { statusCode: string }
    }
    entryPoints?: { entryPointType: string; uri: string }[]
  }
  hangoutLink?: string
  htmlLink?: string
}

const shopZone = 'America/Sao_Paulo'
/** The calendar's own zone, which is not that of the shop: whoever wants to read its clock has to ask for it. */
const calendarZone = 'UTC'

const wording: Wording = {
  missing: field => ({ message: `Missing ${field}.`, code: 'required' }),
  unknown: field => ({ message: `Unknown name "${field}".` }),
  wrongType: field => ({ message: `Invalid value for: ${field}` }),
}

const invalid = (message: string) => new Refusal({ message, code: 'invalid' })
const emptyRange = () => new Refusal({ message: 'The specified time range is empty.', code: 'timeRangeEmpty' })
const badTime = () => new Refusal({ message: 'Bad Request' })
const notFound = () => new Refusal({ status: 404, message: 'Not Found' })

const text = v.optional(v.string())
const time = v.strictObject({ date: text, dateTime: text, timeZone: text })
/**
 * Strict, so a field not named here is refused. A request can therefore not set the status, the
 * organiser or the link of an event.
 */
const eventBody = v.strictObject({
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
const insertQuery = v.strictObject({ conferenceDataVersion: v.optional(v.picklist(['0', '1'])), sendUpdates })
const deleteQuery = v.strictObject({ sendUpdates })
/**
 * A request without a zone gets the calendar's own, so list and get have one to work with in
 * either case.
 */
const zone = v.optional(v.string(), calendarZone)
const getQuery = v.strictObject({ timeZone: zone })
const listQuery = v.strictObject({
  timeMin: text,
  timeMax: text,
  q: text,
  singleEvents: v.optional(v.picklist(['true', 'false'])),
  orderBy: v.optional(v.picklist(['startTime', 'updated'])),
  maxResults: v.optional(v.pipe(v.string(), v.regex(/^[1-9]\d*$/, 'Invalid value for: maxResults'))),
  pageToken: text,
  timeZone: zone,
})
type ListQuery = v.InferOutput<typeof listQuery>

/**
 * The most events on one page; maxResults can lower this but not raise it.
 */
const PAGE_LENGTH = 2
/** How often a new event has to be looked at until its video room is there. */
const LOOKS_UNTIL_ROOM = 2
const HOUR_MS = 3_600_000
const DAY_MS = 24 * HOUR_MS

export function createCalendar() {
  let events: CalendarEvent[] = []
  // Deleted events by id. They are kept so that a later read shows them as cancelled, a second
  // deletion is told from an unknown id, and the id can't be used again.
  const deleted = new Map<string, CalendarEvent>()
  const looks = new Map<string, number>()

  const records: CalendarRecords = {
    get events() {
      return events
    },
    set events(drafts) {
      events = drafts.map(complete)
    },
    fails: [],
  }

  function list(query: ListQuery, account: string): object {
    checkList(query)
    // What is left in asked, together with q, identifies the search that a page token belongs to.
    // The zone and the page length stay out of it, so they may change from one page to the next.
    const { q = '', timeZone, pageToken, maxResults = PAGE_LENGTH, ...asked } = query
    const { timeMin, timeMax, orderBy } = asked
    const from = timeMin ? Date.parse(timeMin) : -Infinity
    const to = timeMax ? Date.parse(timeMax) : Infinity
    // Events nobody booked are mixed in when the search has a lower limit, since their times are
    // reckoned from it.
    const found = [...events, ...(timeMin ? passersBy(from, account) : [])].filter(event => {
      const [start, end] = rangeOf(event)
      // Events that merely touch the range are left out: with timeMin at 11:00, one from 10:00 to
      // 11:00 fails because its end is not after the limit. One that began earlier and is still
      // running is found.
      return start < to && end > from && isOn(event, account) && says(event, q)
    })
    // filter has made a new array, so sorting it leaves the kept list in its order.
    if (orderBy === 'startTime') found.sort((one, other) => rangeOf(one)[0] - rangeOf(other)[0])

    // The first page is empty, as Google's can be while there are more.
    const search = JSON.stringify([q, asked])
    // With three events found, the first answer is empty and its token says 0. That token brings
    // events 0 and 1 and a token saying 2; the next brings the last event and no token, as 4 is
    // not below 3.
    const first = pageToken === undefined ? undefined : readPageToken(pageToken, search)
    const next = first === undefined ? 0 : first + Math.min(PAGE_LENGTH, Number(maxResults))
    // The first answer carries a token even when nothing was found, so a caller has to go on until
    // no token comes.
    const hasMore = first === undefined || next < found.length
    return {
      kind: 'calendar#events',
      summary: account,
      timeZone: calendarZone,
      items: first === undefined ? [] : found.slice(first, next).map(event => shown(event, timeZone)),
      ...(hasMore && { nextPageToken: Buffer.from(JSON.stringify([next, search])).toString('base64url') }),
    }
  }

  function insert({ body, query }: Incoming, account: string): object {
    // The room is taken out of the draft because it is kept only if the query has
    // conferenceDataVersion 1. Otherwise the event is made without it and no error is given.
    const { conferenceData, ...draft } = readBody(eventBody, body, wording)
    const { conferenceDataVersion } = readBody(insertQuery, query, wording)
    checkAttendees(draft.attendees)
    // Ids are shared by all accounts, and that of a deleted event stays taken.
    if (draft.id && (deleted.has(draft.id) || events.some(({ id }) => id === draft.id))) {
      throw new Refusal({ status: 409, message: 'The requested identifier already exists.', code: 'duplicate' })
    }
    // Throws on bad times before anything is pushed, so a refused event leaves no trace.
    const event = complete({
      ...draft,
      organizer: { email: account, self: true },
      ...(conferenceData && conferenceDataVersion === '1' && { conferenceData: pendingRoom(conferenceData) }),
    })
    events.push(event)
    return shown(event, calendarZone)
  }

  function get(id: string, { timeZone }: { timeZone: string }, account: string): object {
    checkZone(timeZone)
    // Deleted events come first, as they are no longer in the list.
    const event = deleted.get(id) ?? events.find(event => event.id === id && isOn(event, account))
    if (!event) throw notFound()
    // Reads are what make the room appear: the first leaves it pending, the second reaches
    // LOOKS_UNTIL_ROOM and opens it. Neither insert nor list counts as a look.
    looks.set(id, (looks.get(id) ?? 0) + 1)
    if (looks.get(id)! >= LOOKS_UNTIL_ROOM) openRoom(event)
    return shown(event, timeZone)
  }

  function remove(id: string, account: string): void {
    // Has to come before the search below, which would answer 404 for an event already deleted.
    if (deleted.has(id)) throw new Refusal({ status: 410, message: 'Resource has been deleted', code: 'deleted' })
    const event = events.find(event => event.id === id && isOn(event, account))
    if (!event) throw notFound()
    events.splice(events.indexOf(event), 1)
    deleted.set(id, { ...event, status: 'cancelled' })
  }

  return {
    records,
    /** Answers a request that came with a valid token of this account. */
    answer(request: Incoming, account: string): Reply {
      const { method, path, query } = request
      // Without an id after /events the path means the whole calendar, and id stays undefined.
      const [, calendar, id] = /^\/calendar\/v3\/calendars\/([^/]+)\/events(?:\/([^/]+))?$/.exec(path) ?? []
      // An account reaches its calendar as primary or by its own name. The name is decoded first
      // because an @ may come as %40.
      if (!calendar || !['primary', account].includes(decodeURIComponent(calendar))) throw notFound()
      if (!id && method === 'GET') return { body: list(readBody(listQuery, query, wording), account) }
      if (!id && method === 'POST') return { body: insert(request, account) }
      if (id && method === 'GET') return { body: get(id, readBody(getQuery, query, wording), account) }
      if (!id || method !== 'DELETE') throw notFound()
      // The result is not needed. The query is read before remove so that one that fails the check
      // deletes nothing.
      readBody(deleteQuery, query, wording)
      remove(id, account)
      return { status: 204 }
    },
  }
}

/** Brings an event into the form in which it is kept: with an id, and its times by the shop's clock. */
function complete(draft: EventDraft): CalendarEvent {
  // A UUID without its dashes is 32 hexadecimal digits, which also fits the pattern that eventBody
  // sets for ids.
  const { id = randomUUID().replaceAll('-', ''), start, end } = draft
  if (Boolean(start.date) !== Boolean(end.date)) {
    throw invalid('Start and end times must either both be date or both be dateTime.')
  }
  // The order matters: a draft's own status and link replace the defaults above it, while the id
  // and the checked times below replace what the draft brought.
  const event = {
    status: 'confirmed',
    htmlLink: `https://www.google.com/calendar/event?eid=${Buffer.from(id).toString('base64url')}`,
    ...draft,
    id,
    start: kept(start),
    end: kept(end),
  }
  // Compares the kept times, so both are known to be readable. An event without length is refused
  // too: a whole day on 2027-01-04 has to end on 2027-01-05.
  const [from, to] = rangeOf(event)
  if (from >= to) throw emptyRange()
  return event
}

function kept({ date, dateTime = '', timeZone }: EventTime): EventTime {
  if (timeZone !== undefined) checkZone(timeZone)
  if (date !== undefined) {
    // A time that has both a date and a moment is refused; a zone given with a date is checked
    // above and then dropped.
    if (!isDate(date) || dateTime) throw badTime()
    return { date }
  }
  // A time with neither field arrives here as an empty text and is refused.
  if (!isMoment(dateTime, Boolean(timeZone))) throw badTime()
  // 13:00 in UTC is kept as 10:00 in São Paulo. A moment that names no zone is given the shop's.
  return { dateTime: inZone(momentOf(dateTime, timeZone ?? shopZone), shopZone), timeZone: timeZone ?? shopZone }
}

/** An offset can only be missing where a zone says it. */
function isMoment(text: string, hasZone = false): boolean {
  const [, date, offset] = /^(\d{4}-\d\d-\d\d)T\d\d:\d\d:\d\d(?:\.\d+)?(Z|[+-]\d\d:\d\d)?$/.exec(text) ?? []
  // The pattern lets an hour such as 25 through; Date.parse gives NaN for it.
  return isDate(date ?? '') && Boolean(offset || hasZone) && !Number.isNaN(Date.parse(text))
}

function checkZone(name: string): void {
  if (!isZone(name)) throw invalid('Invalid time zone definition for start time.')
}

function checkList({ timeMin, timeMax, timeZone, orderBy, singleEvents }: ListQuery): void {
  checkZone(timeZone)
  // Limits need an offset of their own: the zone of the query says how to show events and doesn't
  // complete a limit.
  for (const limit of [timeMin, timeMax]) if (limit !== undefined && !isMoment(limit)) throw badTime()
  if (timeMin && timeMax && Date.parse(timeMin) >= Date.parse(timeMax)) throw emptyRange()
  if (orderBy === 'startTime' && singleEvents !== 'true') {
    throw invalid('The requested ordering is not available for the particular query.')
  }
}

function checkAttendees(attendees: EventDraft['attendees'] = []): void {
  for (const { email } of attendees) {
    if (!email) throw new Refusal({ message: 'Missing attendee email.', code: 'required' })
    if (!/^[\w.!#$%&'*+/=?^`{|}~-]+@[a-z\d-]+(\.[a-z\d-]+)+$/i.test(email)) throw invalid('Invalid attendee email.')
  }
}

/** From and to; a whole day is one of the calendar's own zone. */
function rangeOf({ start, end }: EventDraft): [number, number] {
  // A whole day starts at midnight UTC, which is 21:00 of the evening before on a shop clock at
  // -03:00.
  const [from, to] = [start, end].map(({ date, dateTime }) => Date.parse(dateTime ?? `${date}T00:00:00Z`))
  return [from!, to!]
}

const isOn = ({ organizer }: CalendarEvent, account: string) => !organizer?.self || organizer.email === account

/** Whether an event has every word of the search, as a whole word. */
function says({ summary, description, location, attendees = [], organizer }: CalendarEvent, search: string): boolean {
  // Spreading a missing organiser gives an empty object, so the names can be taken from it as from
  // the others.
  const people = [...attendees, { ...organizer }].flatMap(({ email, displayName }) => [email, displayName])
  const words = wordsIn([summary, description, location, ...people].join(' '))
  // An empty search has no words and so fits every event. Accents count: cafe does not find café.
  return wordsIn(search).every(word => words.includes(word))
}

const wordsIn = (text: string): string[] => text.toLowerCase().match(/[\p{L}\p{N}]+/gu) ?? []

function shown(event: CalendarEvent, timeZone: string): CalendarEvent {
  // Whole days pass unchanged, as they have no clock time to move. The kept event is not touched,
  // since shown returns a copy.
  const inTheirZone = (time: EventTime) =>
    time.dateTime ? { ...time, dateTime: inZone(Date.parse(time.dateTime), timeZone) } : time
  return { ...event, start: inTheirZone(event.start), end: inTheirZone(event.end) }
}

function readPageToken(token: string, search: string): number {
  const [next, searched] = parse(Buffer.from(token, 'base64url').toString())
  // A token that can't be parsed gives an empty list, so searched is undefined and it is refused
  // just like a token from another search.
  if (searched !== search) throw invalid('Invalid page token value.')
  return next as number
}

function parse(text: string): unknown[] {
  try {
    return JSON.parse(text)
  } catch {
    return []
  }
}

/** What stands in every real calendar and takes nobody's time; the shop has not booked it. */
function passersBy(from: number, account: string): CalendarEvent[] {
  // The day is that of UTC. For a limit of 2027-01-04T10:00:00-03:00 it is 2027-01-04, and the two
  // events with hours run from 12:00 UTC that day to 13:00 UTC the next, so they span the limit.
  const day = new Date(from).toISOString().slice(0, 10)
  const dayAfter = new Date(Date.parse(day) + DAY_MS).toISOString().slice(0, 10)
  const wholeDay = { start: { date: day }, end: { date: dayAfter } }
  const hours = {
    start: { dateTime: new Date(from - HOUR_MS).toISOString() },
    end: { dateTime: new Date(from + DAY_MS).toISOString() },
  }
  const declined = { email: account, self: true, responseStatus: 'declined' }
  const drafts: EventDraft[] = [
    { id: `birthday${day}`, ...wholeDay, summary: 'Aniversário', eventType: 'birthday', transparency: 'transparent' },
    { id: `free${day}`, ...hours, summary: 'Feira do bairro', transparency: 'transparent' },
    { id: `declined${day}`, ...hours, summary: 'Reunião de condomínio', attendees: [declined] },
  ]
  // These are made anew for each list and not added to the events, so reading one by its id gives
  // 404.
  return drafts.map(complete)
}

type Conference = NonNullable<EventDraft['conferenceData']>

function pendingRoom({ createRequest }: Conference): Conference {
  if (createRequest!.conferenceSolutionKey.type !== 'hangoutsMeet') throw invalid('Invalid conference type value.')
  return { createRequest: { ...createRequest!, status: { statusCode: 'pending' } } }
}

function openRoom(event: CalendarEvent): void {
  const request = event.conferenceData?.createRequest
  if (!request) return
  // Turns each digit of the hash into a letter from g to p, 3 into j for example, because the
  // room's name is to have letters alone. The same id gives the same link, so opening a room again
  // changes nothing.
  const letters = createHash('sha256')
    .update(event.id)
    .digest('hex')
    .replace(/\d/g, digit => 'ghijklmnop'[+digit]!)
  event.hangoutLink = `https://meet.google.com/${letters.slice(0, 3)}-${letters.slice(3, 7)}-${letters.slice(7, 10)}`
  event.conferenceData = {
    createRequest: { ...request, status: { statusCode: 'success' } },
    entryPoints: [{ entryPointType: 'video', uri: event.hangoutLink }],
  }
}
