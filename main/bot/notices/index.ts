export { answersNotice, callStaff, isStaff, staffKnow, tellStaff, wordsForStaff } from './staff.ts'
export { asCalled, latestLines, noticeOf } from './texts.ts'
