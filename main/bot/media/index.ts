export { getTextFromMessage } from './content.ts'
export { processNonTextMessage } from './locations.ts'
export { processMessageType } from './message-type.ts'
export { generateAudioResponseT, generateImageResponseT } from './training.ts'
