export { awaited, dialogueAnswer, isPassword, leavesDialogue, passwordAnswer, repeatQuestion } from './awaited.ts'
export { dialogue, type Outcome, type Reader, type Step } from './dialogue.ts'
