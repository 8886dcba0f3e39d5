export { followUpKeywords, funnelExit } from './keywords.ts'
export { startFollowUps } from './monitor.ts'
