export { handleMessagesUpsert, takeUp } from './router.ts'
