export { letIn } from './first-message.ts'
export { handleMessagesUpsert, isTakingIn } from './router.ts'
export { takeUnanswered } from './turns.ts'
