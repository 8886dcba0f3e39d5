import type { Visit } from '../calendar.ts'
import type { Appointment, Slot } from '../types.ts'
import { accessTo } from './account.ts'
import { enter, inOrder } from './entry.ts'
import { detailsIn, phoneIn } from './event-text.ts'
import { deleteEvent, type EventDraft, findMeetLink, type GoogleEvent, getEvent } from './events.ts'
import { lookUp, tellOfCancelled, tellOfEntered } from './news.ts'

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
    if (await disappears(token, eventId)) return { event, old }
    await withdraw(token, event.id)
    return 'kept'
  })
  if (typeof moved === 'string') return moved

  const { event, old } = moved
  tellOfCancelled(turn.instanceId, old)
  const phone = phoneIn(summary)
  const chatId = phone && `${phone}@s.whatsapp.net`
  const entered = { eventId: event.id, googleMeet: await findMeetLink(token, event), chatId }
  tellOfEntered(turn.instanceId, 'reagendado', draft, details, entered)
  return 'moved'
}

/** Deletes the old event; false when it certainly still stands. */
async function disappears(token: string, eventId: string): Promise<boolean> {
  try {
    await deleteEvent(token, eventId)
    return true
  } catch (refusal) {
    try {
      const event = await getEvent(token, eventId)
      return !event || event.status === 'cancelled'
    } catch {
      console.error(`❌ O evento ${eventId} mudou de horário, e o antigo pode ter ficado na agenda:`, refusal)
      return true
    }
  }
}

/** Takes the new event back. */
async function withdraw(token: string, eventId: string): Promise<void> {
  try {
    await deleteEvent(token, eventId)
  } catch (error) {
    console.error(`❌ O evento ${eventId} ficou na agenda, embora a mudança não tenha dado certo:`, error)
  }
}
