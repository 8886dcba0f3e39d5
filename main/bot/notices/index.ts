export { answersNotice, callStaff, isStaff, staffKnow, startNotices, tellStaff, wordsForStaff } from './staff.ts'
export { asCalled, latestLines, noticeOf } from './texts.ts'
