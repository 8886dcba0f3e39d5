export { type Chat, chat } from './chat.ts'
export { forPhones } from './for-phones.ts'
export { hasSentMessagesIds as isSentByUs } from './message-ids.ts'
export type { Manner } from './post.ts'
