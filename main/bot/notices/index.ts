export { answersNotice, callStaff, isStaff, tellStaff, wordsForStaff } from './staff.ts'
export { asCalled, latestLines, noticeOf } from './texts.ts'
