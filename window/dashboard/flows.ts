import type { FlowRecord } from '../../shared/settings.ts'

/** What a flow can hear of besides messages. */
export const flowEvents = ['notificarAgendamentos', 'notificarResumoConversa', 'notificarFollowUp'] as const

/** Whether a flow waits for a word that it does not have, and is told of nothing else. */
export const isIdle = (flow: FlowRecord): boolean =>
  !flow.apenasWebhookSaida &&
  !flow.gatilhoPorConversaIniciada &&
  !flow.palavraChave.trim() &&
  !flowEvents.some(event => flow[event])
