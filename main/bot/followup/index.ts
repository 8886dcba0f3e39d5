import './named.ts'

export { funnelExit } from './keywords.ts'
export { startFollowUps } from './monitor.ts'
export { funnelEntry } from './registration.ts'
