import { type AppointmentEventData, enviarWebhookAgendamento } from '../../flows/index.ts'
import { dayOf, hourOf } from '../rules/clock.ts'
import type { Details } from './event-text.ts'
import type { EventDraft, GoogleEvent } from './events.ts'

// The owner's flows hear of every event that is entered or deleted.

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

export function tellOfCancelled(instanceId: string, { id, summary, start, hangoutLink }: GoogleEvent): void {
  const { dateTime = '' } = start
  const appointment = { nomeAgendamento: summary, data: dayOf(dateTime), horario: hourOf(dateTime) }
  enviarWebhookAgendamento(instanceId, 'cancelado', { ...appointment, googleMeet: hangoutLink, eventId: id })
}
