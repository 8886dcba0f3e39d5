import { type AppointmentEventData, enviarWebhookAgendamento } from '../../flows/index.ts'
import { dayOf, hourOf } from '../rules/clock.ts'
import type { Details } from './event-text.ts'
import { type EventDraft, type GoogleEvent, getEvent } from './events.ts'

/** Tells the owner's flows of an event that was entered. */
export function tellOfEntered(
  instanceId: string,
  tipoEvento: 'criado' | 'reagendado',
  { summary, slot }: EventDraft,
  { nome, empresa, assunto, email_cliente }: Details,
  event: Pick<AppointmentEventData, 'eventId' | 'googleMeet' | 'chatId'>,
): void {
  const { dataInicio } = slot
  const appointment = { nomeAgendamento: summary, data: dayOf(dataInicio), horario: hourOf(dataInicio) }
  const customer = { campo1: nome, campo2: empresa, campo3: assunto, campo4: email_cliente }
  enviarWebhookAgendamento(instanceId, tipoEvento, { ...appointment, ...customer, ...event })
}

/** Reads an event that is about to go. What cannot be read is deleted all the same, and no flow hears of it. */
export async function lookUp(token: string, eventId: string): Promise<GoogleEvent | undefined> {
  try {
    return await getEvent(token, eventId)
  } catch (error) {
    console.warn(`⚠️ Os dados do evento ${eventId} não puderam ser lidos:`, error)
    return undefined
  }
}

/** Tells them of one that was deleted. */
export function tellOfCancelled(instanceId: string, event?: GoogleEvent): void {
  if (!event) return
  const { id, summary, start, hangoutLink } = event
  const { dateTime = '' } = start
  const appointment = { nomeAgendamento: summary, data: dayOf(dateTime), horario: hourOf(dateTime) }
  enviarWebhookAgendamento(instanceId, 'cancelado', { ...appointment, googleMeet: hangoutLink, eventId: id })
}
