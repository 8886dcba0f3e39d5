export { runFlows } from './entering.ts'
export { type AppointmentEventData, enviarWebhookAgendamento } from './events.ts'
export { flowGate } from './gate.ts'
export { startFluxoInactivityMonitor } from './inactivity.ts'
