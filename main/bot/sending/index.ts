export { type Chat, chat } from './chat.ts'
export { hasSentMessagesIds, storeMessageIdTracking } from './message-ids.ts'
export { isSpoken } from './spoken.ts'
