export { letIn } from './first-message.ts'
export { resumption } from './resumption.ts'
export { handleMessagesUpsert, isTakingIn } from './router.ts'
