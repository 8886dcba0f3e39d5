import { chatIdOf } from '../../../../shared/phone-numbers.ts'
import type { Appointment, Slot } from '../types.ts'
import type { Visit } from '../visit.ts'
import { accessTo } from './account.ts'
import { enter } from './entry.ts'
import { detailsIn, guestsIn, phoneIn } from './event-text.ts'
import { deleteEvent, type EventDraft, findMeetLink, type GoogleEvent, getEvent } from './events.ts'
import { tellOfCancelled, tellOfEntered } from './news.ts'

/** Enters an appointment at its new time, then deletes the old one: at every moment at least one of them stands. */
export async function createEventAlteracao(
  { settings, turn }: Visit,
  { source }: Appointment,
  slot: Slot,
): Promise<'moved' | 'taken' | 'refused'> {
  const old = source as GoogleEvent
  const { summary = '', description = '' } = old
  const details = detailsIn(description, settings.NOME_CAMPOS)
  const draft: EventDraft = { summary, description, slot, guests: guestsIn(details), hasMeet: settings.HABILITAR_MEET }
  const token = await accessTo(settings)
  const event = await enter(settings, token, draft, old.id)
  if (typeof event === 'string') return event
  if (await staysInstead(token, old.id, event.id)) return 'refused'

  tellOfCancelled(turn.instanceId, old)
  const phone = phoneIn(summary)
  const googleMeet = await findMeetLink(token, event)
  const entered = { eventId: event.id, googleMeet, chatId: phone && chatIdOf(phone) }
  tellOfEntered(turn.instanceId, 'reagendado', draft, details, entered)
  return 'moved'
}

/** Deletes the old event, or the new one where the old one still stands. Where nobody can tell, the new one stays. */
async function staysInstead(token: string, oldId: string, newId: string): Promise<boolean> {
  try {
    await deleteEvent(token, oldId)
    return false
  } catch (error) {
    console.error(`❌ O evento ${oldId}, que muda de horário, não pôde ser apagado:`, error)
  }
  const old = await getEvent(token, oldId).catch(() => undefined)
  if (!old || old.status === 'cancelled') return false
  await deleteEvent(token, newId).catch(error => console.error(`❌ O evento ${newId} ficou na agenda:`, error))
  return true
}
