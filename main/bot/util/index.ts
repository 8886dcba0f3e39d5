export { remake, toMp3, toOpus, toWav } from './ffmpeg.ts'
export { FileTooLarge } from './file-too-large.ts'
export { type Format, formatOf, pictureAddress, pictureType, recordingFile } from './formats.ts'
export { type FileReader, FileTooDemanding, inProcess } from './in-process.ts'
export { askJson, isRefusal, type JsonService, MOST_ANSWER_BYTES, RequestFailed } from './json-service.ts'
export { byLanguage, spokenLanguage } from './languages.ts'
export { getFormattedNumbers, isAllowedToProcess, reasonToIgnore } from './number-lists.ts'
export { entriesOf } from './pages.ts'
export { placeToGo } from './redirect.ts'
export { roomFor } from './room.ts'
export { messagesOf, splitMessagesIntoLargerParts, withoutLooseEnd } from './splitting.ts'
export {
  bareKey,
  convertToISODate,
  dayAsRead,
  formatMessageForAI,
  forWhatsApp,
  getCurrentFormattedDate,
  inOneLine,
  saoPauloTime,
  withoutMarks,
} from './texts.ts'
export { waveformOf } from './waveform.ts'
export { wordsToBook } from './words-to-book.ts'
