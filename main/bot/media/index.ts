export { type Attachment, withAttachments } from './attachments.ts'
export { contactsIn } from './contacts.ts'
export {
  bringsFile,
  expirationOf,
  isPdf,
  isRecording,
  isSaid,
  isSheet,
  isShown,
  partOf,
  quotationIn,
} from './content.ts'
export { documentReaders, wordsIn } from './documents.ts'
export { download, whenThereIsRoom } from './download.ts'
export { gistOf } from './gist.ts'
export { processNonTextMessage as answerLocation } from './locations.ts'
export { quotedIn, typedIn } from './received.ts'
export { isAnswerable, shouldReplyToMessage } from './reply-filter.ts'
export { generateAudioResponseT, generateImageResponseT } from './training.ts'
export { spokenIn } from './voice-notes.ts'
