export { answersNotice, callStaff, isStaff, tellStaff, wordsForStaff } from './staff.ts'
export { customerNamed, latestLines, noticeOf } from './texts.ts'
