import { chatIdOf } from '../../../../shared/phone-numbers.ts'
import type { InstanceSettings } from '../../../../shared/settings.ts'
import { MINUTE_MS } from '../../../../shared/units.ts'
import { inBackground, persist } from '../../../timing.ts'
import type { Visit } from '../calendar.ts'
import type { Appointment, Slot } from '../types.ts'
import { accessTo } from './account.ts'
import { enter, inOrder } from './entry.ts'
import { detailsIn, phoneIn } from './event-text.ts'
import { deleteEvent, type EventDraft, findMeetLink, type GoogleEvent, getEvent } from './events.ts'
import { lookUp, tellOfCancelled, tellOfEntered } from './news.ts'
import { isRefusal } from './requests.ts'

/** Enters an appointment at its new time, then deletes the old one: at every moment at least one of them stands. */
export async function moveEvent(
  { settings, turn }: Visit,
  { id, source }: Appointment,
  slot: Slot,
): Promise<'moved' | 'taken' | 'refused' | 'kept'> {
  const eventId = String(id)
  const { summary = '', description = '', attendees = [] } = source as GoogleEvent
  const details = detailsIn(description, settings.NOME_CAMPOS)
  const guests = attendees.flatMap(({ self, email }) => (email && !self ? email : []))
  const draft: EventDraft = { summary, description, slot, guests, hasMeet: settings.HABILITAR_MEET }
  const token = await accessTo(settings)
  const moved = await inOrder(settings, async () => {
    const event = await enter(token, draft, eventId)
    if (typeof event === 'string') return event
    const old = await lookUp(token, eventId)
    const fate = await deletes(token, eventId)
    if (fate === 'unknown') deletesLater(settings, eventId)
    if (fate !== 'standing') return { event, old }
    deletesLater(settings, event.id)
    return 'kept'
  })
  if (typeof moved === 'string') return moved

  const { event, old } = moved
  tellOfCancelled(turn.instanceId, old)
  const phone = phoneIn(summary)
  const chatId = phone && chatIdOf(phone)
  const entered = { eventId: event.id, googleMeet: await findMeetLink(token, event), chatId }
  tellOfEntered(turn.instanceId, 'reagendado', draft, details, entered)
  return 'moved'
}

/** Deletes the old event, and says what has become of it. */
async function deletes(token: string, eventId: string): Promise<'gone' | 'standing' | 'unknown'> {
  try {
    await deleteEvent(token, eventId)
    return 'gone'
  } catch (refusal) {
    console.error(`❌ O evento ${eventId}, que muda de horário, não pôde ser apagado:`, refusal)
  }
  try {
    const event = await getEvent(token, eventId)
    return !event || event.status === 'cancelled' ? 'gone' : 'standing'
  } catch {
    return 'unknown'
  }
}

const PAUSES_MS = [1, 5, 15, 60].map(minutes => minutes * MINUTE_MS)

/** Deletes the event that stands where the appointment no longer is, as soon as Google can be reached. */
const deletesLater = (settings: InstanceSettings, eventId: string): void =>
  inBackground(`O evento ${eventId} ficou na agenda, onde não vale mais`, () =>
    persist(
      async () => deleteEvent(await accessTo(settings), eventId),
      PAUSES_MS,
      error => !isRefusal(error),
    ),
  )
