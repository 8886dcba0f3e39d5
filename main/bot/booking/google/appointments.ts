import type { InstanceSettings } from '../../../../shared/settings.ts'
import { type AppointmentEventData, enviarWebhookAgendamento } from '../../flows/index.ts'
import type { Visit } from '../calendar.ts'
import { shownStart } from '../rules/clock.ts'
import type { Appointment, CalendarAppointment, Slot } from '../types.ts'
import { getCredentialsForLicenseEmail, getNewAccessToken } from './account.ts'
import { type Details, descriptionOf, detailsIn, inviteeIn, isAbout, phoneIn, phoneOf, titleOf } from './event-text.ts'
import {
  deleteEvent,
  type EventDraft,
  findBlocking,
  findEvents,
  findMeetLink,
  type GoogleEvent,
  getEvent,
  insertEvent,
} from './events.ts'
import { isRefusal } from './requests.ts'

const accessTo = (instance: InstanceSettings): Promise<string> =>
  getNewAccessToken(getCredentialsForLicenseEmail(instance)?.refreshToken ?? '')

export async function checkEventAvailability({ instance }: Visit, slot: Slot): Promise<boolean> {
  const blocking = await findBlocking(await accessTo(instance), slot)
  return blocking.length === 0
}

export async function createEvent(visit: Visit, slot: Slot): Promise<{ meetLink?: string } | 'taken' | 'refused'> {
  const { booking, instance, turn } = visit
  const draft: EventDraft = {
    summary: titleOf(visit),
    description: descriptionOf(visit),
    slot,
    email: inviteeIn(booking.dadosCliente),
    hasMeet: instance.HABILITAR_MEET,
  }
  const token = await accessTo(instance)
  const event = await inOrder(instance, () => enter(token, draft))
  if (typeof event === 'string') return event
  const meetLink = await meetLinkOf(token, event)
  const news = { ...newsOf(event.id, draft.summary, slot.dataInicio, meetLink), ...fieldsOf(booking.dadosCliente) }
  await enviarWebhookAgendamento(turn.instanceId, 'criado', { ...news, chatId: turn.chatId })
  return { meetLink }
}

/** Nobody has more appointments than this; one that repeats itself every week would never end. */
const MOST_LISTED = 50

export async function consultarAgendamentosCliente({ instance, turn }: Visit): Promise<Appointment[]> {
  const phone = phoneOf(turn.chatId)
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
  return { id, title: summary || 'Agendamento', start: shownStart(start.dateTime ?? ''), source }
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
  await tellOfCancelled(turn.instanceId, event)
  return true
}

/** Enters the appointment at its new time, then deletes the old one: at every moment at least one of them stands. */
export async function moveEvent(
  { instance, turn }: Visit,
  { source }: Appointment,
  slot: Slot,
): Promise<'moved' | 'taken' | 'refused' | 'kept'> {
  const { eventId, summary = '', description = '' } = source as CalendarAppointment
  const details = detailsIn(description)
  const draft = { summary, description, slot, email: inviteeIn(details), hasMeet: instance.HABILITAR_MEET }
  const token = await accessTo(instance)
  const moved = await inOrder(instance, async () => {
    const event = await enter(token, draft, eventId)
    if (typeof event === 'string') return event
    const old = await lookUp(token, eventId)
    if (await disappears(token, eventId)) return { event, old }
    await withdraw(token, event.id)
    return 'kept'
  })
  if (typeof moved === 'string') return moved
  await tellOfCancelled(turn.instanceId, moved.old)
  const meetLink = await meetLinkOf(token, moved.event)
  const news = { ...newsOf(moved.event.id, summary, slot.dataInicio, meetLink), ...fieldsOf(details) }
  const phone = phoneIn(summary)
  await enviarWebhookAgendamento(turn.instanceId, 'reagendado', {
    ...news,
    chatId: phone && `${phone}@s.whatsapp.net`,
  })
  return 'moved'
}

const newest = new Map<string, Promise<unknown>>()

/** Runs what enters events into one account's calendar in order: the test of an hour and its booking belong together. */
function inOrder<T>({ CONTA_GOOGLE_SELECIONADA: account }: InstanceSettings, work: () => Promise<T>): Promise<T> {
  const done = (newest.get(account) ?? Promise.resolve()).then(work, work)
  newest.set(account, done)
  return done
}

/** Enters an event where the time is free. `movedId` is the event whose place it takes. */
async function enter(token: string, draft: EventDraft, movedId?: string): Promise<GoogleEvent | 'taken' | 'refused'> {
  const { summary, slot } = draft
  const blocking = await findBlocking(token, slot)
  // An earlier attempt may have entered it, and only the answer was lost.
  const start = Date.parse(slot.dataInicio)
  const isSame = (event: GoogleEvent) => event.summary === summary && Date.parse(event.start.dateTime ?? '') === start
  const entered = blocking.find(event => isSame(event) && event.id !== movedId)
  if (entered) return entered
  if (blocking.length > 0) return 'taken'
  try {
    return await insertEvent(token, draft)
  } catch (error) {
    if (!isRefusal(error)) throw error
    console.error('❌ O Google recusou o evento:', error)
    return 'refused'
  }
}

/** Nothing when the event cannot be read, which holds up nobody. */
async function lookUp(token: string, eventId: string): Promise<GoogleEvent | undefined> {
  try {
    return await getEvent(token, eventId)
  } catch (error) {
    console.warn(`⚠️ Os dados do evento ${eventId} não puderam ser lidos:`, error)
    return undefined
  }
}

/** Deletes the old event of a move; false when it certainly still stands. */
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

async function withdraw(token: string, eventId: string): Promise<void> {
  try {
    await deleteEvent(token, eventId)
  } catch (error) {
    console.error(`❌ O evento ${eventId} ficou na agenda, embora a mudança não tenha dado certo:`, error)
  }
}

/** The appointment stands by then: without a link it is confirmed all the same. */
async function meetLinkOf(token: string, event: GoogleEvent): Promise<string | undefined> {
  try {
    return await findMeetLink(token, event)
  } catch (error) {
    console.warn('⚠️ O link do Google Meet não pôde ser lido:', error)
    return undefined
  }
}

/** What the owner's flows hear of an event; the start is in São Paulo's time. */
const newsOf = (eventId: string, nomeAgendamento = '', start = '', googleMeet?: string): AppointmentEventData => ({
  nomeAgendamento,
  data: start.slice(0, 10),
  horario: start.slice(11, 16),
  googleMeet,
  eventId,
})

const fieldsOf = ({ nome, empresa, assunto, email_cliente }: Details): AppointmentEventData => ({
  campo1: nome,
  campo2: empresa,
  campo3: assunto,
  campo4: email_cliente,
})

async function tellOfCancelled(instanceId: string, event?: GoogleEvent): Promise<void> {
  if (!event) return
  const { id, summary, start, hangoutLink } = event
  await enviarWebhookAgendamento(instanceId, 'cancelado', newsOf(id, summary, start.dateTime, hangoutLink))
}
