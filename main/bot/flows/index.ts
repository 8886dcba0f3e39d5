export { runFlows } from './entering.ts'
export {
  type AppointmentEventData,
  enviarWebhookAgendamento,
  enviarWebhookFollowUp,
  enviarWebhookResumoConversa,
} from './events.ts'
export { flowGate } from './gate.ts'
export { startFluxoInactivityMonitor } from './inactivity.ts'
export { addNumberOutsideFluxo } from './membership.ts'
export { flowInCharge } from './place.ts'
