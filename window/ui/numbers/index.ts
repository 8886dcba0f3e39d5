export { NoNumbers } from './NoNumbers.tsx'
export { type NumberFile, NumberFileButton, type NumbersFound } from './NumberFileButton.tsx'
export { type Ending, readRows } from './read.ts'
