export { sendFile } from './files.ts'
export { hasSentMessagesIds, storeMessageIdTracking } from './message-ids.ts'
export { sendMessage, sendSplitMessages } from './texts.ts'
export { sendAudio, sendAudioWithAI } from './voice.ts'
