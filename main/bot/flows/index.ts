export { runFlows } from './entering.ts'
export { flowGate } from './gate.ts'
export { startFluxoInactivityMonitor } from './inactivity.ts'
