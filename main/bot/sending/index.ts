export { type Chat, chat } from './chat.ts'
export { hasSentMessagesIds as isSentByUs, storeMessageIdTracking } from './message-ids.ts'
export type { Manner } from './post.ts'
export { isSpoken } from './spoken.ts'
