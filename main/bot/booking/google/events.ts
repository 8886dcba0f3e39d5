import * as v from 'valibot'
import { delay } from '../../../timing.ts'
import { entriesOf, isRefusal } from '../../util/index.ts'
import type { Slot } from '../types.ts'
import { withPermission } from './account.ts'
import { askGoogle, googleAddress } from './requests.ts'

const text = v.optional(v.string())
/** A whole day has a date alone. */
const time = v.optional(v.object({ dateTime: text, date: text }), {})

const googleEvent = v.object({
  id: v.string(),
  status: text,
  summary: text,
  description: text,
  start: time,
  end: time,
  transparency: text,
  attendees: v.optional(v.array(v.object({ self: v.optional(v.boolean()), responseStatus: text }))),
  hangoutLink: text,
  conferenceData: v.optional(
    v.object({
      createRequest: v.optional(v.object({ status: v.optional(v.object({ statusCode: text })) })),
      entryPoints: v.optional(v.array(v.object({ entryPointType: text, uri: text }))),
    }),
  ),
})
export type GoogleEvent = v.InferOutput<typeof googleEvent>

const page = v.object({ items: v.optional(v.array(googleEvent), []), nextPageToken: text })

/** An event that is to be entered. */
export interface EventDraft {
  summary: string
  description: string
  slot: Slot
  /** The addresses of those who are invited. */
  guests: string[]
  hasMeet: boolean
}

const timeZone = 'America/Sao_Paulo'

/** The owner has linked his account without its calendar, or Google keeps this installation out of all calendars. */
const accessFaults = ['insufficientPermissions', 'accessNotConfigured']

interface CalendarRequest {
  method?: 'POST' | 'DELETE'
  /** Leads on from the account's events. */
  path?: string
  query?: Record<string, string>
  body?: object
}

function ask<Answer>(
  token: string,
  answer: v.GenericSchema<unknown, Answer>,
  { method, path = '', query, body }: CalendarRequest,
): Promise<Answer> {
  const address = googleAddress(`www.googleapis.com/calendar/v3/calendars/primary/events${path}`)
  const headers = { Authorization: `Bearer ${token}`, ...(body && { 'Content-Type': 'application/json' }) }
  const request = { method, headers, body: body && JSON.stringify(body) }
  const asked = askGoogle(`${address}?${new URLSearchParams(query)}`, answer, request)
  return withPermission(asked, ({ status, code = '' }) => status === 401 || accessFaults.includes(code))
}

/** The events of a search by their start. A page may be empty and yet have another one behind it. */
export const findEvents = (token: string, search: Record<string, string>): AsyncGenerator<GoogleEvent> =>
  entriesOf(async (pageToken?: string) => {
    const query = { ...search, singleEvents: 'true', orderBy: 'startTime', timeZone, ...(pageToken && { pageToken }) }
    const { items, nextPageToken } = await ask(token, page, { query })
    return { entries: items, next: nextPageToken }
  })

/** Undefined for one that never was there; one that was deleted has the status "cancelled". */
export async function getEvent(token: string, id: string): Promise<GoogleEvent | undefined> {
  try {
    return await ask(token, googleEvent, { path: `/${encodeURIComponent(id)}`, query: { timeZone } })
  } catch (error) {
    if (isRefusal(error) && error.status === 404) return undefined
    throw error
  }
}

export async function deleteEvent(token: string, id: string): Promise<void> {
  try {
    await ask(token, v.unknown(), { method: 'DELETE', path: `/${encodeURIComponent(id)}` })
  } catch (error) {
    const isGone = isRefusal(error) && error.status === 410
    if (!isGone) throw error
  }
}

/** Enters an event exactly once: its id is known beforehand, so that it is found when the answer was lost. */
export async function insertEvent(token: string, id: string, draft: EventDraft): Promise<GoogleEvent> {
  const query = { conferenceDataVersion: draft.hasMeet ? '1' : '0' }
  try {
    return await ask(token, googleEvent, { method: 'POST', query, body: { id, ...asGoogleTakesIt(draft) } })
  } catch (error) {
    const event = await getEvent(token, id)
    if (!event) throw error
    return event
  }
}

function asGoogleTakesIt({ summary, description, slot, guests, hasMeet }: EventDraft): object {
  const requestId = Math.random().toString(36).slice(2, 15)
  return {
    summary,
    description,
    start: { dateTime: slot.dataInicio, timeZone },
    end: { dateTime: slot.dataFim, timeZone },
    attendees: guests.map(email => ({ email })),
    reminders: { useDefault: true },
    ...(hasMeet && {
      conferenceData: { createRequest: { requestId, conferenceSolutionKey: { type: 'hangoutsMeet' } } },
    }),
  }
}

const LOOKS_FOR_ROOM = 5

/**
 * The link to an event's video room, which opens some seconds after the event was entered. Never fails: without a link
 * the appointment stands all the same.
 */
export async function findMeetLink(token: string, event: GoogleEvent): Promise<string | undefined> {
  try {
    let latest: GoogleEvent | undefined = event
    for (let looks = 0; latest && isRoomPending(latest) && looks < LOOKS_FOR_ROOM; looks++) {
      await delay(1000)
      latest = await getEvent(token, event.id)
    }
    return latest && meetLinkIn(latest)
  } catch (error) {
    console.warn('⚠️ O link do Google Meet não pôde ser lido:', error)
    return undefined
  }
}

const isRoomPending = (event: GoogleEvent): boolean =>
  !meetLinkIn(event) && event.conferenceData?.createRequest?.status?.statusCode === 'pending'

const meetLinkIn = ({ hangoutLink, conferenceData }: GoogleEvent): string | undefined =>
  hangoutLink ?? conferenceData?.entryPoints?.find(({ entryPointType }) => entryPointType === 'video')?.uri
