export { awaited, openQuestion, passwordAnswer } from './awaited.ts'
export { dialogue, type Outcome, type Step } from './dialogue.ts'
