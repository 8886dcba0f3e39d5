import { numberOf } from '../../../../shared/phone-numbers.ts'
import type { Visit } from '../calendar.ts'
import { momentOf } from '../rules/clock.ts'
import type { Appointment, CalendarAppointment, Slot } from '../types.ts'
import { accessTo } from './account.ts'
import { enter, inOrder } from './entry.ts'
import { descriptionOf, inviteeIn, isAbout, shownTitle, titleOf } from './event-text.ts'
import { deleteEvent, type EventDraft, findBlocking, findEvents, findMeetLink, type GoogleEvent } from './events.ts'
import { lookUp, tellOfCancelled, tellOfEntered } from './news.ts'
import { isRefusal } from './requests.ts'

export async function checkEventAvailability({ instance }: Visit, slot: Slot): Promise<boolean> {
  const blocking = await findBlocking(await accessTo(instance), slot)
  return blocking.length === 0
}

export async function createEvent(visit: Visit, slot: Slot): Promise<{ meetLink?: string } | 'taken' | 'refused'> {
  const { booking, instance, turn } = visit
  const { dadosCliente } = booking
  const draft: EventDraft = {
    summary: titleOf(visit),
    description: descriptionOf(visit),
    slot,
    email: inviteeIn(dadosCliente),
    hasMeet: instance.HABILITAR_MEET,
  }
  const token = await accessTo(instance)
  const event = await inOrder(instance, () => enter(token, draft))
  if (typeof event === 'string') return event
  const meetLink = await findMeetLink(token, event)
  const entered = { eventId: event.id, googleMeet: meetLink, chatId: turn.chatId }
  tellOfEntered(turn.instanceId, 'criado', draft, dadosCliente, entered)
  return { meetLink }
}

/** Nobody has more appointments than this; one that repeats itself every week would never end. */
const MOST_LISTED = 50

/** The customer's appointments to come, by their start. */
export async function consultarAgendamentosCliente({ instance, turn }: Visit): Promise<Appointment[]> {
  const phone = numberOf(turn.chatId)
  const timeMin = new Date().toISOString()
  const appointments: Appointment[] = []
  for await (const event of findEvents(await accessTo(instance), { q: phone, timeMin })) {
    const start = event.start.dateTime ?? event.start.date!
    const isToCome = Date.parse(start) >= Date.parse(timeMin)
    if (isToCome && isAbout(event, phone)) appointments.push(asAppointment(event))
    if (appointments.length === MOST_LISTED) break
  }
  return appointments
}

function asAppointment({ id, summary, description, start, end, htmlLink }: GoogleEvent): Appointment {
  const source = { eventId: id, summary, description, start: start.dateTime, end: end.dateTime, htmlLink }
  const title = shownTitle(summary ?? '') || 'Agendamento'
  // A whole day has no hours.
  if (!start.dateTime || !end.dateTime) return { id, title, source }
  return { id, title, start: momentOf(start.dateTime), end: momentOf(end.dateTime), source }
}

export async function cancelarAgendamento({ instance, turn }: Visit, { source }: Appointment): Promise<boolean> {
  const { eventId } = source as CalendarAppointment
  const token = await accessTo(instance)
  const event = await lookUp(token, eventId)
  try {
    await deleteEvent(token, eventId)
  } catch (error) {
    if (!isRefusal(error)) throw error
    console.error(`❌ O Google recusou o cancelamento do evento ${eventId}:`, error)
    return false
  }
  console.log(`📅 Evento ${eventId} cancelado`)
  tellOfCancelled(turn.instanceId, event)
  return true
}
