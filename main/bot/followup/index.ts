export { followUpKeywords } from './keywords.ts'
export { startFollowUps } from './monitor.ts'
