export { handleMessagesUpsert } from './router.ts'
export { takeQuestions } from './turns.ts'
