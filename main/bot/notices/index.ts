export { answersNotice, callStaff, tellStaff, wordsForStaff } from './staff.ts'
export { customerNamed, latestLines, noticeOf } from './texts.ts'
