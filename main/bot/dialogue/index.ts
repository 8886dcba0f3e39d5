export { type Answer, type Expected, wordsFor } from './answer.ts'
export {
  answersPlainly,
  awaited,
  dialogueAnswer,
  hasToAnswer,
  isAskedInDialogue,
  isPassword,
  leavesDialogue,
  openQuestion,
  passwordAnswer,
  repeatQuestion,
  resumeDialogues,
} from './awaited.ts'
export { dialogue } from './dialogue.ts'
export type { Outcome, Question, Reader, Step } from './script.ts'
