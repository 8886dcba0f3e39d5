export { fileTriggers } from './file-triggers.ts'
