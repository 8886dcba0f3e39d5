export { startFeeds } from './watch.ts'
