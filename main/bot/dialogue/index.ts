export { dialogue, type Outcome, optionForm, type Step, type TextQuestion } from './dialogue.ts'
export { readAnswer } from './reading.ts'
export { dialogueAnswer, hasReadQuestion, plainAnswer, repeatQuestion } from './stages.ts'
