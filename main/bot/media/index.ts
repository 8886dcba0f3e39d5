export { type Attachment, withAttachments } from './attachments.ts'
export {
  expirationOf,
  getTextFromMessage as typedIn,
  isSaid,
  partOf,
  quotationIn,
  quotedIn,
} from './content.ts'
export { contactsIn, documentReaders } from './documents.ts'
export { download, whenThereIsRoom } from './download.ts'
export { bringsFile, isPdf, isRecording, isSheet } from './files.ts'
export { gistOf } from './gist.ts'
export { isAnswerable, shouldReplyToMessage } from './reply-filter.ts'
export { spokenIn } from './voice-notes.ts'
