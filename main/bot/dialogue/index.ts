export { dialogue, type Outcome, type Script, type Step, type TextQuestion } from './dialogue.ts'
export { dialogueAnswer, openQuestion, plainAnswer, repeatQuestion } from './stages.ts'
