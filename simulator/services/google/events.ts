import { createHash, randomUUID } from 'node:crypto'
import { DAY_MS, HOUR_MS } from '../../../shared/units.ts'
import type { CalendarEvent, Conference, EventDraft, EventTime } from '../records.ts'
import { inZone, isDate, momentOf } from '../zones.ts'
import { badTime, checkZone, emptyRange, invalid, isMoment } from './requests.ts'

const shopZone = 'America/Sao_Paulo'

/** Brings an event into the form in which it is kept: with an id, and its times by the shop's clock. */
export function complete(draft: EventDraft): CalendarEvent {
  const { id = randomUUID().replaceAll('-', ''), start, end } = draft
  if (Boolean(start.date) !== Boolean(end.date)) {
    throw invalid('Start and end times must either both be date or both be dateTime.')
  }
  const event = {
    status: 'confirmed',
    htmlLink: `https://www.google.com/calendar/event?eid=${Buffer.from(id).toString('base64url')}`,
    ...draft,
    id,
    start: kept(start),
    end: kept(end),
  }
  const [from, to] = rangeOf(event)
  if (from >= to) throw emptyRange()
  return event
}

function kept({ date, dateTime = '', timeZone }: EventTime): EventTime {
  if (timeZone !== undefined) checkZone(timeZone)
  if (date !== undefined) {
    if (!isDate(date) || dateTime) throw badTime()
    return { date }
  }
  if (!isMoment(dateTime, Boolean(timeZone))) throw badTime()
  return { dateTime: inZone(momentOf(dateTime, timeZone ?? shopZone), shopZone), timeZone: timeZone ?? shopZone }
}

/** From and to; a whole day is one of the calendar's own zone. */
export function rangeOf({ start, end }: EventDraft): [number, number] {
  const [from, to] = [start, end].map(({ date, dateTime }) => Date.parse(dateTime ?? `${date}T00:00:00Z`))
  return [from!, to!]
}

export const isOn = ({ organizer }: CalendarEvent, account: string) => !organizer?.self || organizer.email === account

/** Whether an event has every word of the search, as a whole word. */
export function says(
  { summary, description, location, attendees = [], organizer }: CalendarEvent,
  search: string,
): boolean {
  const people = [...attendees, { ...organizer }].flatMap(({ email, displayName }) => [email, displayName])
  const words = wordsIn([summary, description, location, ...people].join(' '))
  return wordsIn(search).every(word => words.includes(word))
}

const wordsIn = (text: string): string[] => text.toLowerCase().match(/[\p{L}\p{N}]+/gu) ?? []

export function shown(event: CalendarEvent, timeZone: string): CalendarEvent {
  const inTheirZone = (time: EventTime) =>
    time.dateTime ? { ...time, dateTime: inZone(Date.parse(time.dateTime), timeZone) } : time
  return { ...event, start: inTheirZone(event.start), end: inTheirZone(event.end) }
}

/** What stands in every real calendar and takes nobody's time; the shop has not booked it. */
export function passersBy(from: number, account: string): CalendarEvent[] {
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
  return drafts.map(complete)
}

export function pendingRoom({ createRequest }: Conference): Conference {
  if (createRequest.conferenceSolutionKey.type !== 'hangoutsMeet') throw invalid('Invalid conference type value.')
  return { createRequest: { ...createRequest, status: { statusCode: 'pending' } } }
}

export function openRoom(event: CalendarEvent): void {
  const request = event.conferenceData?.createRequest
  if (!request) return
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
