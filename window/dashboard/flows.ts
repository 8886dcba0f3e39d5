import type { FlowRecord } from '../../shared/settings.ts'

/** What a flow can hear of besides messages. */
export const flowEvents = ['notificarAgendamentos', 'notificarResumoConversa', 'notificarFollowUp'] as const

export const hasAddress = ({ webhookUrl }: FlowRecord): boolean => /^\s*https?:\/\/\S/i.test(webhookUrl)

/** Whether a flow waits for a word that it does not have, and is told of nothing else. */
export const isIdle = (flow: FlowRecord): boolean =>
  !flow.apenasWebhookSaida &&
  !flow.gatilhoPorConversaIniciada &&
  !flow.palavraChave &&
  !flowEvents.some(event => flow[event])
