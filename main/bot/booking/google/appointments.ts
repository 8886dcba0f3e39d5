import { numberOf } from '../../../../shared/phone-numbers.ts'
import { idsOf } from '../../chat/index.ts'
import type { Visit } from '../calendar.ts'
import { calendarIsOpen } from '../closed.ts'
import { chosenIn, lengthOf } from '../road/hours.ts'
import { criarDataISO, momentOf, saoPauloToday } from '../rules/clock.ts'
import { isInTime } from '../rules/limits.ts'
import { freeHours } from '../rules/opening.ts'
import type { Appointment, Slot } from '../types.ts'
import { accessTo } from './account.ts'
import { enter, inOrder } from './entry.ts'
import { descriptionOf, guestsIn, isAbout, shownTitle, titleOf, wordsFor } from './event-text.ts'
import { deleteEvent, type EventDraft, findBlocking, findEvents, findMeetLink, type GoogleEvent } from './events.ts'
import { lookUp, tellOfCancelled, tellOfEntered } from './news.ts'
import { openingOf } from './opening.ts'
import { isRefusal } from './requests.ts'

/** What stands in the way of the customer's appointment. */
async function findOthers({ booking, settings }: Visit, slot: Slot): Promise<GoogleEvent[]> {
  return findBlocking(await accessTo(settings), slot, chosenIn(booking)?.id)
}

export const checkEventAvailability = async (visit: Visit, slot: Slot): Promise<boolean> =>
  (await findOthers(visit, slot)).length === 0

/** Raises where the calendar cannot be read. */
export async function checkAccess(visit: Visit): Promise<void> {
  await checkEventAvailability(visit, criarDataISO(saoPauloToday(), '00:00', '00:01'))
  calendarIsOpen(visit)
}

export async function hoursLeft(visit: Visit): Promise<string[] | undefined> {
  const { booking, settings } = visit
  const day = criarDataISO(booking.data, '00:00', '24:00')
  const taken = await findOthers(visit, day)
  // Today some hours are over, and tomorrow some may be too soon, whatever the calendar says.
  const isWhole = Date.parse(day.dataInicio) > Date.now() && isInTime(day.dataInicio, settings)
  if (taken.length === 0 && isWhole) return undefined
  const times = taken.map(({ start, end }) => ({ dataInicio: momentIn(start), dataFim: momentIn(end) }))
  return freeHours(booking.data, lengthOf(visit), times, openingOf(settings))
}

const momentIn = ({ dateTime, date }: GoogleEvent['start']): string => momentOf(dateTime ?? `${date}T00:00:00-03:00`)

export async function createEvent(visit: Visit, slot: Slot): Promise<{ meetLink?: string } | 'taken' | 'refused'> {
  const { booking, settings, turn } = visit
  const { dadosCliente } = booking
  const draft: EventDraft = {
    summary: titleOf(visit),
    description: descriptionOf(visit),
    slot,
    guests: guestsIn(dadosCliente),
    hasMeet: settings.HABILITAR_MEET,
  }
  const token = await accessTo(settings)
  const event = await inOrder(settings, () => enter(token, draft))
  if (typeof event === 'string') return event
  const meetLink = await findMeetLink(token, event)
  const entered = { eventId: event.id, googleMeet: meetLink, chatId: turn.chatId }
  tellOfEntered(turn.instanceId, 'criado', draft, dadosCliente, entered)
  return { meetLink }
}

/** Who comes every week asks about the next ones: without an end he would read of half a year. */
const MOST_LISTED = 10

/** The customer's appointments that are not over, by their start: who is late still has his. */
export async function consultarAgendamentosCliente({ settings, texts, turn }: Visit): Promise<Appointment[]> {
  const token = await accessTo(settings)
  const found = new Map<string, GoogleEvent>()
  for (const phone of idsOf(turn.chatId).map(numberOf)) {
    for (const words of wordsFor(phone)) {
      for (const event of await findComing(token, words, phone)) found.set(event.id, event)
    }
  }
  const events = [...found.values()].sort((one, other) => (momentIn(one.start) < momentIn(other.start) ? -1 : 1))
  return events.slice(0, MOST_LISTED).map(event => asAppointment(event, texts.appointment))
}

async function findComing(token: string, q: string, phone: string): Promise<GoogleEvent[]> {
  const found: GoogleEvent[] = []
  for await (const event of findEvents(token, { q, timeMin: momentOf(Date.now()) })) {
    if (isAbout(event, phone)) found.push(event)
    if (found.length === MOST_LISTED) break
  }
  return found
}

function asAppointment(source: GoogleEvent, untitled: string): Appointment {
  const { id, summary, start, end } = source
  const title = shownTitle(summary ?? '') || untitled
  // A whole day has no hours.
  if (!start.dateTime || !end.dateTime) return { id, title, source }
  return { id, title, start: momentOf(start.dateTime), end: momentOf(end.dateTime), source }
}

export async function cancelarAgendamento(
  { settings, turn }: Visit,
  { id }: Appointment,
): Promise<'cancelled' | 'refused'> {
  const eventId = String(id)
  const token = await accessTo(settings)
  const event = await lookUp(token, eventId)
  try {
    await deleteEvent(token, eventId)
  } catch (error) {
    if (!isRefusal(error)) throw error
    console.error(`❌ O Google recusou o cancelamento do evento ${eventId}:`, error)
    return 'refused'
  }
  console.log(`📅 Evento ${eventId} cancelado`)
  tellOfCancelled(turn.instanceId, event)
  return 'cancelled'
}
