export type { Answer, Expected } from './answer.ts'
export { awaited, dialogueAnswer, isPassword, leavesDialogue, passwordAnswer, repeatQuestion } from './awaited.ts'
export { dialogue, type Outcome, type Question, type Reader, type Step } from './dialogue.ts'
