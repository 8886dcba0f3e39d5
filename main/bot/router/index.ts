export { letIn } from './first-message.ts'
export { handleMessagesUpsert, isTakingIn } from './router.ts'
export { takeQuestions } from './turns.ts'
