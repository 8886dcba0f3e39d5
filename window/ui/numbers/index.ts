export { NoNumbers } from './NoNumbers.tsx'
export { type NumberFile, NumberFileButton } from './NumberFileButton.tsx'
export { type Ending, readRows } from './read.ts'
export { numbersTyped } from './typed.ts'
