import './named.ts'

export { funnelEntry } from './entry.ts'
export { funnelExit } from './exit.ts'
export { startFollowUps } from './monitor.ts'
