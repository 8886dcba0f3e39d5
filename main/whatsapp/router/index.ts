export { handleMessagesUpsert, isTakingIn } from './router.ts'
export { takeQuestions } from './turns.ts'
