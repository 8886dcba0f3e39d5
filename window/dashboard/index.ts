export type { ConnectionPhase } from './connections.ts'
export { useConnection, useDashboard } from './store.ts'
export { closeQrDialog, connectWhatsApp, disconnectWhatsApp, startDashboard } from './wiring.ts'
