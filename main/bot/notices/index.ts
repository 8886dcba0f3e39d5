export { callStaff, staffKnow, wordsForStaff } from './calls.ts'
export { answersNotice, startNotices, tellStaff } from './notices.ts'
export { isStaff } from './staff.ts'
export { asCalled, latestLines, noticeOf } from './texts.ts'
