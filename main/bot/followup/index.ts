export { funnelEntry } from './entry.ts'
export { funnelExit, silentExit } from './exit.ts'
export { startFollowUps } from './monitor.ts'
export { emptyFunnel, keepOptOuts } from './records.ts'
