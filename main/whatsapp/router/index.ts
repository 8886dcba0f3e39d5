export { handleMessagesUpsert } from './router.ts'
