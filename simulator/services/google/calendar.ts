/*
 * Plays the events part of the Google Calendar API over a list held in memory. Requests for the
 * account's own calendar are routed by method and event id to list, insert, get or remove, while
 * records lets other code read or replace the list. Removed events move to a map of their own,
 * which keeps their ids taken and lets get show them as cancelled.
 */
import type { CalendarEvent, CalendarRecords } from '../records.ts'
import { readBody } from '../schema.ts'
import { type Incoming, Refusal, type Reply } from '../service.ts'
import { complete, isOn, openRoom, passersBy, pendingRoom, rangeOf, says, shown } from './events.ts'
import {
  calendarZone,
  checkAttendees,
  checkList,
  checkZone,
  deleteQuery,
  eventBody,
  getQuery,
  insertQuery,
  invalid,
  type ListQuery,
  listQuery,
  notFound,
  wording,
} from './requests.ts'

const PAGE_LENGTH = 2
/** How often a new event has to be looked at until its video room is there. */
const LOOKS_UNTIL_ROOM = 2

export function createCalendar() {
  let events: CalendarEvent[] = []
  const deleted = new Map<string, CalendarEvent>()
  const looks = new Map<string, number>()

  const records: CalendarRecords = {
    get events() {
      return events
    },
    // Assigned drafts go through complete. The getter hands out the live array, so an event pushed
    // onto that skips this step.
    set events(drafts) {
      events = drafts.map(complete)
    },
    fails: [],
  }

  function list(query: ListQuery, account: string): object {
    checkList(query)
    const { q = '', timeZone, pageToken, maxResults = PAGE_LENGTH, ...asked } = query
    const { timeMin, timeMax, orderBy } = asked
    const from = timeMin ? Date.parse(timeMin) : -Infinity
    const to = timeMax ? Date.parse(timeMax) : Infinity
    const found = [...events, ...(timeMin ? passersBy(from, account) : [])].filter(event => {
      const [start, end] = rangeOf(event)
      // Events that only touch the range are out: one that ends exactly at timeMin or starts
      // exactly at timeMax is not found.
      return start < to && end > from && isOn(event, account) && says(event, q)
    })
    if (orderBy === 'startTime') found.sort((one, other) => rangeOf(one)[0] - rangeOf(other)[0])

    // The first page is empty, as Google's can be while there are more.
    const search = JSON.stringify([q, asked])
    // A token holds the next index and the search it belongs to. With three events, the first
    // request gives none and index 0, the second gives two and index 2, and the third gives the
    // last one and no token. Time zone and maxResults are not part of the search, so they may
    // change between pages.
    const first = pageToken === undefined ? undefined : readPageToken(pageToken, search)
    const next = first === undefined ? 0 : first + Math.min(PAGE_LENGTH, Number(maxResults))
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
    const { conferenceData, ...draft } = readBody(eventBody, body, wording)
    const { conferenceDataVersion } = readBody(insertQuery, query, wording)
    checkAttendees(draft.attendees)
    if (draft.id && (deleted.has(draft.id) || events.some(({ id }) => id === draft.id))) {
      throw new Refusal({ status: 409, message: 'The requested identifier already exists.', code: 'duplicate' })
    }
    // The organizer comes after the draft and so replaces one that was sent. A requested room is
    // dropped without an error unless conferenceDataVersion is 1.
    const event = complete({
      ...draft,
      organizer: { email: account, self: true },
      ...(conferenceData && conferenceDataVersion === '1' && { conferenceData: pendingRoom(conferenceData) }),
    })
    events.push(event)
    return shown(event, calendarZone)
  }

  // Each get that finds the event counts as a look. From the second on, openRoom is called before
  // the event is shown, and again on each later get, so it has to bear repetition.
  function get(id: string, { timeZone }: { timeZone: string }, account: string): object {
    checkZone(timeZone)
    const event = deleted.get(id) ?? events.find(event => event.id === id && isOn(event, account))
    if (!event) throw notFound()
    looks.set(id, (looks.get(id) ?? 0) + 1)
    if (looks.get(id)! >= LOOKS_UNTIL_ROOM) openRoom(event)
    return shown(event, timeZone)
  }

  function remove(id: string, account: string): void {
    // Has to come before the search in events, where a removed event no longer is: a second
    // removal gets 410, an unknown id 404.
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
      const [, calendar, id] = /^\/calendar\/v3\/calendars\/([^/]+)\/events(?:\/([^/]+))?$/.exec(path) ?? []
      // The calendar's id may arrive encoded, as an email does with %40 for its @.
      if (!calendar || !['primary', account].includes(decodeURIComponent(calendar))) throw notFound()
      if (!id && method === 'GET') return { body: list(readBody(listQuery, query, wording), account) }
      if (!id && method === 'POST') return { body: insert(request, account) }
      if (id && method === 'GET') return { body: get(id, readBody(getQuery, query, wording), account) }
      if (!id || method !== 'DELETE') throw notFound()
      // Read only for its checks; the values are not used.
      readBody(deleteQuery, query, wording)
      remove(id, account)
      return { status: 204 }
    },
  }
}

/**
 * A garbled token parses to an empty list, whose search is undefined, so it gets the same refusal
 * as a token from another search.
 */
function readPageToken(token: string, search: string): number {
  const [next, searched] = parse(Buffer.from(token, 'base64url').toString())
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
