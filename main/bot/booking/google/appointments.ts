import { numberOf } from '../../../../shared/phone-numbers.ts'
import { isRefusal } from '../../util/index.ts'
import { criarDataISO, dayOf, momentOf } from '../rules/clock.ts'
import type { Appointment, Slot } from '../types.ts'
import { chosenIn, type Visit } from '../visit.ts'
import { accessTo } from './account.ts'
import { enter, findBlocking } from './entry.ts'
import { descriptionOf, guestsIn, phoneIn, titleOf } from './event-text.ts'
import { deleteEvent, type EventDraft, findEvents, findMeetLink, type GoogleEvent } from './events.ts'
import { hoursLeft } from './hours.ts'
import { tellOfCancelled, tellOfEntered } from './news.ts'
import { openingOf } from './opening.ts'

export async function checkEventAvailability({ booking, settings }: Visit, slot: Slot): Promise<true | string[]> {
  const token = await accessTo(settings)
  const movedId = chosenIn(booking)?.id
  if ((await findBlocking(token, slot, movedId)).length === 0) return true
  const day = criarDataISO(dayOf(slot.dataInicio), '00:00', '24:00')
  return hoursLeft(slot, (await findBlocking(token, day, movedId)).map(slotOf), openingOf(settings))
}

const slotOf = ({ start, end }: GoogleEvent): Slot => ({ dataInicio: momentIn(start), dataFim: momentIn(end) })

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
  const event = await enter(settings, token, draft)
  if (typeof event === 'string') return event
  const meetLink = await findMeetLink(token, event)
  const entered = { eventId: event.id, googleMeet: meetLink, chatId: turn.chatId }
  tellOfEntered(turn.instanceId, 'criado', draft, dadosCliente, entered)
  return { meetLink }
}

/** As many as Google gives at once: those of a customer who comes every week may have no end. */
const MOST_LISTED = 250

/** The customer's coming appointments, by their start. */
export async function consultarAgendamentosCliente({ settings, texts, turn }: Visit): Promise<Appointment[]> {
  const token = await accessTo(settings)
  const phone = numberOf(turn.chatId)
  const now = Date.now()
  const appointments: Appointment[] = []
  for await (const event of findEvents(token, { q: phone, timeMin: momentOf(now) })) {
    const { dateTime, date = '' } = event.start
    // A booking may mention another customer's number in its note.
    const isTheirs = (phoneIn(event.summary) ?? phone) === phone
    if (isTheirs && Date.parse(dateTime ?? date) >= now) appointments.push(asAppointment(event, texts.appointment))
    if (appointments.length === MOST_LISTED) break
  }
  return appointments
}

function asAppointment(source: GoogleEvent, untitled: string): Appointment {
  const { id, summary = untitled, start, end } = source
  // His own number tells the customer nothing.
  const title = summary.replace(/ - \d+$/, '')
  // A whole day has no hours.
  if (!start.dateTime || !end.dateTime) return { id, title, source }
  return { id, title, start: momentOf(start.dateTime), end: momentOf(end.dateTime), source }
}

export async function cancelarAgendamento({ settings, turn }: Visit, { source }: Appointment): Promise<boolean> {
  const event = source as GoogleEvent
  try {
    await deleteEvent(await accessTo(settings), event.id)
  } catch (error) {
    if (!isRefusal(error)) throw error
    console.error(`❌ O Google recusou o cancelamento do evento ${event.id}:`, error)
    return false
  }
  console.log(`📅 Evento ${event.id} cancelado`)
  tellOfCancelled(turn.instanceId, event)
  return true
}
