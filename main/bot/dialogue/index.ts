export { dialogue, type Outcome, type Script, type Step, type TextQuestion } from './dialogue.ts'
export { readAnswer } from './reading.ts'
export { dialogueAnswer, openQuestion, plainAnswer, repeatQuestion } from './stages.ts'
