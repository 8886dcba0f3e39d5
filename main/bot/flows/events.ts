import type { FlowRecord } from '../../../shared/settings.ts'
import { settings } from '../../state.ts'
import { hostOf, post } from './webhooks.ts'

/** What flows hear of besides messages, by the switch that each has for it. */
const events = {
  notificarAgendamentos: 'agendamentos',
} satisfies Partial<Record<keyof FlowRecord, string>>

/**
 * Tells every flow that wants to hear of it, one after another. Never fails: nothing that the owner's systems do holds up
 * more than the time they take.
 */
export async function tellFlows(instanceId: string, flag: keyof typeof events, event: object): Promise<void> {
  const flows = settings.get(instanceId)?.FLUXOS ?? []
  const listening = flows.filter(flow => flow[flag] && flow.webhookUrl)
  if (listening.length === 0) console.log(`📅 Nenhum fluxo recebe notificações de ${events[flag]}`)
  for (const { nome, webhookUrl } of listening) {
    console.log(`Enviando a notificação de ${events[flag]} para o webhook: ${hostOf(webhookUrl)}`)
    const fault = await post(webhookUrl, { instanceId, ...event, timestamp: new Date().toISOString() })
    if (fault) console.error(`❌ Erro ao enviar a notificação de ${events[flag]} para o fluxo "${nome}": ${fault}`)
    else console.log(`Notificação de ${events[flag]} enviada com sucesso para o fluxo "${nome}"`)
  }
}

/** An appointment as flows hear of it. */
export interface AppointmentEventData {
  nomeAgendamento?: string
  /** "YYYY-MM-DD" and "HH:MM", in São Paulo. */
  data?: string
  horario?: string
  googleMeet?: string
  /** The customer's name, company, subject and e-mail address. */
  campo1?: string
  campo2?: string
  campo3?: string
  campo4?: string
  chatId?: string
  eventId?: string
}

export function enviarWebhookAgendamento(
  instanceId: string,
  tipoEvento: 'criado' | 'cancelado' | 'reagendado',
  dados: AppointmentEventData,
): Promise<void> {
  const { nomeAgendamento = '', data = '', horario = '', googleMeet = null, chatId = '', eventId = '' } = dados
  const { campo1 = '', campo2 = '', campo3 = '', campo4 = '' } = dados
  const appointment = { nomeAgendamento, data, horario, googleMeet, campo1, campo2, campo3, campo4, chatId, eventId }
  const body = { tipoNotificacao: 'agendamento', tipoEvento, ...appointment }
  return tellFlows(instanceId, 'notificarAgendamentos', body)
}
